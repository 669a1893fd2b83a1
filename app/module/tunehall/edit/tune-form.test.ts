import { expect, it } from 'vitest'
import { useDialogs, useSite } from '../../../../site/testing'
import { EntrySearch } from './entry-search'
import tuneForm from './tune-form'

it('sends the photo and the cover one after the other, and after a loss only what is missing', async () => {
  const site = useSite()
  const { alert } = useDialogs()
  const form = tuneForm.make({ kind: 'album', id: '2' })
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

it.each([
  ['rock', { iGenreId: 1, sTitle: 'Rock' }],
  ['r&b ', { iGenreId: 3, sTitle: 'R&amp;B' }],
  ['Roc', { iGenreId: 'Roc', sTitle: 'Roc' }],
])('takes "%s" for a genre once its suggestions are there', async (text, genre) => {
  const site = useSite()
  const search = new EntrySearch({ id: 'iGenreId', api: 'vtmusic/fetch_genre' })
  void search.search(text)
  expect(await search.take(text)).toEqual(genre)
  expect(site.asked('vtmusic/fetch_genre')).toHaveLength(1)
})
