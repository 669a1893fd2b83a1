import { effectScope } from 'vue'
import { expect, it, vi } from 'vitest'
import { mockDialogs, mockSite } from '../../../site/testing'
import * as forms from '@/global/base/form/open-form'
import { screenOutdated } from '@/global/request/changes'
import { AddToPlaylist } from './add-to-playlist'

it.each([
  ['sends a tick that is taken back at once, also from a screen that is left', 2, undefined, [true, false], false],
  ['takes back what is refused', 1, 'refuse', [true], false],
  ['ends as the last tap says', 3, undefined, [true, false, true], true],
] as const)('%s', async (_what, taps, fault, sent, isTicked) => {
  const site = mockSite()
  mockDialogs()
  const screen = effectScope()
  const vm = screen.run(() => new AddToPlaylist('5', 'vtmusic_song'))!
  await expect.poll(() => vm.playlists.length).toBe(2)
  const playlist = vm.playlists[0]!
  if (fault) site.next('vtmusic/addtoplaylist', fault)
  for (let tap = 0; tap < taps; tap++) void vm.togglePlaylist(playlist)
  screen.stop()
  await expect.poll(() => site.asked('vtmusic/addtoplaylist').map(({ sChecked }) => sChecked)).toEqual(sent)
  await expect.poll(() => playlist.isTicked).toBe(isTicked)
})

it('shows what the site has done although its answer was lost: the member would make a playlist twice', async () => {
  const site = mockSite()
  mockDialogs()
  const vm = new AddToPlaylist('5', 'vtmusic_song')
  await expect.poll(() => vm.playlists.length).toBe(2)
  // The site does what it's asked, but its responses get lost.
  for (const api of ['vtmusic/addtoplaylist', 'vtmusic/createplaylist']) site.next(api, { change: () => undefined })
  await vm.togglePlaylist(vm.playlists[0]!)
  await expect.poll(() => vm.playlists[0]!.isTicked).toBe(true)
  await vm.send('vtmusic/createplaylist', { iPlaylistName: 'Rain', iItemId: '5', sType: 'vtmusic_song' })
  screenOutdated.emit()
  await expect.poll(() => vm.playlists.length).toBe(3)
})

it('takes the tick off a new playlist that the member has unticked, although the response got lost', async () => {
  const site = mockSite()
  mockDialogs()
  const vm = new AddToPlaylist('5', 'vtmusic_song')
  await expect.poll(() => vm.playlists.length).toBe(2)
  const [playlist] = vm.playlists
  const { iPlaylistId } = playlist!
  vi.spyOn(forms, 'openForm').mockImplementationOnce(async ({ onSuccess }) =>
    onSuccess!({ iPlaylistId }, { iPlaylistName: 'Rain' }),
  )
  await vm.openNewPlaylistForm()
  expect(playlist!.isTicked).toBe(true)
  site.next('vtmusic/addtoplaylist', { change: () => undefined })
  await vm.togglePlaylist(playlist!)
  await expect.poll(() => playlist!.isTicked).toBe(false)
})
