import { expect, it } from 'vitest'
import { mockDialogs, mockSite } from '../../../../site/testing'
import { EntrySearch } from './entry-search'
import editTune from './edit-tune'

it('sends the photo and the cover one after the other, and after a loss only what is missing', async () => {
  const site = mockSite()
  const { alert } = mockDialogs()
  const form = editTune.make({ kind: 'album', id: '2' })
  await expect.poll(() => form.isReady).toBe(true)
  Object.assign(form.data, { photoPath: 'blob:photo', coverPath: 'blob:cover', sTitle: 'R&B' })
  site.next('vtmusic/album_edit', { reply: { iAlbumId: 2 } })
  site.next('vtmusic/album_edit', 'lose')
  await form.save()
  expect(alert.mock.calls).toEqual([['No answer has come. This may have arrived already.']])
  expect(form.data).toMatchObject({ photoPath: null, coverPath: 'blob:cover' })
  await form.save()

  const sent = site.asked('vtmusic/album_edit').map(({ encoded }) => JSON.parse(encoded))
  expect(sent.map(({ isAvatarUpload }) => isAvatarUpload)).toEqual([1, 2, 2])
  expect(sent[2]).toMatchObject({ iAlbumId: 2, sTitle: 'R&B', auth_view: 'everyone', sSongDeleted: [] })
  expect(sent[2].sGenres[0]).toEqual({ iGenreId: 3, sTitle: 'R&amp;B' })
})

it('deletes only the songs that the member has removed, also if others have come meanwhile', async () => {
  const site = mockSite()
  mockDialogs()
  const form = editTune.make({ kind: 'album', id: '2' })
  await expect.poll(() => form.isReady).toBe(true)
  const [removed, ...left] = form.reply.aItem.aSongs
  // The song 700 was already deleted on another device.
  form.data.sSongDeleted = [removed.iSongId, 700]
  const added = { iSongId: 9999, sTitle: 'New' }
  const change = ({ aItem }: any) => ({ aItem: { ...aItem, aSongs: [...aItem.aSongs, added] } })
  site.next('vtmusic/album_form_edit', { change }, 2)
  await form.load()
  await form.save()
  const { sSongs, sSongDeleted } = JSON.parse(site.asked('vtmusic/album_edit')[0]!.encoded)
  expect([sSongDeleted, sSongs]).toEqual([[removed.iSongId], [...left, added]])
})

it.each([
  ['rock', { iGenreId: 1, sTitle: 'Rock' }],
  ['r&b ', { iGenreId: 3, sTitle: 'R&amp;B' }],
  ['Roc', { iGenreId: 'Roc', sTitle: 'Roc' }],
])('takes "%s" for a genre once its suggestions are there', async (text, genre) => {
  const site = mockSite()
  const search = new EntrySearch({ idField: 'iGenreId', api: 'vtmusic/fetch_genre' })
  void search.search(text)
  expect(await search.toEntry(text)).toEqual(genre)
  expect(site.asked('vtmusic/fetch_genre')).toHaveLength(1)
})
