import { expect, it, vi } from 'vitest'
import { photosOf } from '../../../../site/content/photos'
import { mockDialogs, mockSite } from '../../../../site/testing'
import type { PhotoLink } from '../photo'
import { PhotoViewerController } from './photo-viewer'

/** Opens the viewer with a photo from the list of all photos. `first` has the pages that were requested for that. */
async function open(place: number, link: PhotoLink = {}) {
  const site = mockSite()
  const all = photosOf(site).photos.map(({ iPhotoId }) => iPhotoId)
  const opened = { iPhotoId: all[place], sParentType: 'all_photos', iParentId: -1, sFullPhotoUrl: 'a.jpg', ...link }
  const leave = vi.fn()
  const vm = new PhotoViewerController(opened, leave)
  let seen = 0
  /** Returns the pages that were requested since the last call. */
  const getRequested = async () => {
    await new Promise(done => setTimeout(done, 20))
    const asked = site.asked('photo/slider').slice(seen)
    seen += asked.length
    return asked.map(({ sAction, iNextPage, iPrevPage }) => `${sAction} ${iNextPage} ${iPrevPage}`).join(', ')
  }
  const swipeTo = (place: number) => {
    vm.onSwipe(vm.photos.find(photo => photo.getId() === all[place])!)
    return getRequested()
  }
  const first = await getRequested()
  return { vm, site, all, first, swipeTo, leave }
}

it.each([
  ['the first photo', 0, 'next 1 1, prev 1 1', 10],
  ['one with few before it', 5, 'next 1 1, prev 1 1', 15],
  ['one with a whole page on both sides', 50, 'next 1 1, prev 1 1', 20],
])('shows %s among its neighbours in the order of the site', async (_name, place, asked, count) => {
  const { vm, all, first } = await open(place)
  expect(first).toBe(asked)
  expect(vm.photos.map(photo => photo.getId())).toEqual(all.slice(Math.max(place - 10, 0)).slice(0, count))
  expect(vm.item.getId()).toBe(all[place])
})

it('asks for more near either end, the earlier ones first, and again for a side that got lost', async () => {
  const { alert } = mockDialogs()
  const { vm, site, all, swipeTo } = await open(50)
  expect(await swipeTo(52)).toBe('')
  expect(await swipeTo(53)).toBe('next 2 2')
  expect(await swipeTo(47)).toBe('prev 3 2')
  expect(vm.photos.map(photo => photo.getId())).toEqual(all.slice(30, 70))

  vi.spyOn(console, 'error').mockReturnValue()
  site.next('photo/slider', 'lose')
  expect(await swipeTo(65)).toBe('next 3 3')
  expect(alert).toHaveBeenCalledOnce()
  expect(await swipeTo(66)).toBe('next 3 3')
  expect(vm.photos).toHaveLength(50)
})

it('says that a photo is gone, and leaves when the site refuses to show it', async () => {
  const { alert } = mockDialogs()
  const { vm } = await open(0, { iPhotoId: 5 })
  expect([vm.loader.isReady, vm.photos]).toEqual([true, []])

  const site = mockSite()
  site.next('photo/slider', 'refuse')
  const leave = vi.fn()
  new PhotoViewerController({ iPhotoId: 900 }, leave)
  await expect.poll(() => leave.mock.calls.length).toBeTruthy()
  expect(alert).toHaveBeenCalledOnce()
})

it.each([
  ['leaves with the photo that was deleted', 50, 1],
  ['stays at the next one, to which the member has swiped meanwhile', 51, 0],
])('%s', async (_name, place, times) => {
  mockDialogs()
  const { vm, site, swipeTo, leave } = await open(50)
  site.next('photo/delete', 'slow')
  const deletion = vm.getActions().find(({ text }) => text === 'Delete Photo')!
  const deleted = vm.changeItem(deletion as any)
  await swipeTo(place)
  await deleted
  expect(leave).toHaveBeenCalledTimes(times)
})

it('leads on through all others after the opened photo was deleted', async () => {
  mockDialogs()
  const { vm, site, all, swipeTo } = await open(50)
  let answer = () => {}
  const answered = new Promise<void>(done => (answer = done))
  site.next('photo/delete', { change: reply => answered.then(() => reply) })
  const deleted = vm.changeItem(vm.getActions().find(({ text }) => text === 'Delete Photo') as any)
  await swipeTo(51)
  answer()
  await deleted
  for (const place of [51, 58, 66]) await swipeTo(place)
  const ids = vm.photos.map(photo => photo.getId())
  expect(ids).toEqual(all.slice(all.indexOf(Number(ids[0])), 81).filter(id => id !== all[50]))
})
