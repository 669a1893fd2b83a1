import { expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import type { Site } from '../../../site/site'
import { mockDialogs, mockSite } from '../../../site/testing'
import { cancelTransfers } from '@/global/file/running-transfers'
import { $history, router } from '@/global/navigation/router'
import { trackPickedPhoto } from '@/global/visit/picks'
import addPhotos from './add-photos'
import classifiedForm from './classified-form'
import { ListingPhotos } from './listing-photos'

/** The names of all files that the site has received, in their order. */
const getSent = ({ calls }: Site) => calls.flatMap(({ files }) => files.map(({ name }) => name))

const choices = { category_options: [], view_options: false, comment_options: [], custom_fields: false }
const entered = { sTitle: 'Kettle', sBody: 'Warm.' }
const usual = { iCategoryId: 1, custom_12: 0, sViewPrivacy: 'everyone', sCommentPrivacy: 'everyone' }

it.each([
  ['offers to add photos to a new listing', {}, { iListingId: 7 }, usual, false],
  [
    'offers no photos without the permission to add them',
    { permissions: {} },
    { iListingId: 7 },
    usual,
    'Your listing was successfully published',
  ],
  ['offers no photos if the response has no id', {}, { message: 'Wait for approval.' }, usual, 'Wait for approval.'],
  [
    'sends empty texts for fields without options',
    choices,
    { iListingId: 7 },
    { iCategoryId: '', sViewPrivacy: '', sCommentPrivacy: '' },
    false,
  ],
])('%s', async (_what, form, reply, sent, said) => {
  const site = mockSite()
  site.next('classified/form_create', { change: fullForm => ({ ...(fullForm as object), ...form }) })
  site.next('classified/create', { reply })
  const { alert, confirm, toast } = mockDialogs()
  const push = vi.spyOn(router, 'push').mockResolvedValue()
  const vm = classifiedForm.make()
  await expect.poll(() => vm.isReady).toBe(true)
  await vm.save()
  expect(alert).toHaveBeenCalledWith("Listing Title is required and can't be empty")
  Object.assign(vm.data, entered)
  await vm.save()
  expect(site.asked('classified/create')).toEqual([{ ...entered, ...sent }])
  expect(confirm).toHaveBeenCalledTimes(said ? 0 : 1)
  expect(toast.mock.calls).toEqual(said ? [[said]] : [])
  if (!said) expect(push).toHaveBeenCalledWith('/app/classified/7/add-photos')
})

it('goes back if the response to a new listing has no fields', async () => {
  const site = mockSite()
  const { alert, confirm } = mockDialogs()
  const back = vi.spyOn($history, 'back').mockReturnValue()
  const vm = classifiedForm.make()
  await expect.poll(() => vm.isReady).toBe(true)
  Object.assign(vm.data, entered)
  site.next('classified/create', { change: () => true })
  await vm.save()
  expect(alert).not.toHaveBeenCalled()
  expect(confirm).not.toHaveBeenCalled()
  expect(back).toHaveBeenCalledOnce()
})

it('converts the HTML of a listing to plain text and sends that back', async () => {
  const site = mockSite()
  const custom_fields = { location: { alias_field: 'custom_13', value: 'Foz &amp; sea' } }
  const reply = { iListingId: 7, sTitle: 'Tea &amp; cake', sBody: 'Warm &lt;3', custom_fields }
  site.next('classified/form_edit', { reply }, 2)
  mockDialogs()
  vi.spyOn($history, 'back').mockReturnValue()
  const vm = classifiedForm.make({ id: '7' })
  await expect.poll(() => vm.isReady).toBe(true)
  await vm.save()
  const sent = { sTitle: 'Tea & cake', sBody: 'Warm <3', custom_13: 'Foz & sea' }
  expect(site.asked('classified/update')).toMatchObject([sent])
})

it('uploads all photos that were picked, also once the member has gone back', async () => {
  const site = mockSite()
  const scope = effectScope()
  const photos = scope.run(() => new ListingPhotos('1201'))!
  for (const name of ['a', 'b', 'c']) photos.add(`blob:http://localhost/${name}`)
  scope.stop()
  await expect.poll(() => site.asked('classified/upload')).toHaveLength(3)
})

it('uploads all photos, also if another one is removed meanwhile', async () => {
  const site = mockSite()
  mockDialogs()
  const photos = new ListingPhotos('1201')
  photos.add('blob:http://localhost/a')
  await expect.poll(() => photos.isProcessing).toBe(false)
  site.next('classified/upload', 'slow')
  photos.add('blob:http://localhost/b')
  await photos.remove(0)
  photos.add('blob:http://localhost/c')
  await expect.poll(() => site.asked('classified/upload')).toHaveLength(3)
})

/** Creates the photos of a form that opens again, from what the last one has stored. */
function reopen(photos: ListingPhotos) {
  const restored = new ListingPhotos('1201')
  restored.restoreStored(JSON.parse(JSON.stringify(photos)))
  return restored
}

/** Adds two photos whose responses get lost. Only the first photo has arrived. */
async function addUnanswered(site: Site) {
  const photos = new ListingPhotos('1201')
  site.next('classified/upload', { change: () => undefined })
  site.next('classified/upload', 'lose')
  for (const name of ['a', 'b']) {
    photos.add(`blob:http://localhost/${name}`)
    await expect.poll(() => photos.isProcessing).toBe(false)
  }
  return photos
}

it('uploads a photo whose response got lost again only with "Save", and only if the site lacks it', async () => {
  const site = mockSite()
  mockDialogs()
  const photos = await addUnanswered(site)
  expect(getSent(site)).toEqual(['a.jpg', 'b.jpg'])
  await reopen(photos).saveWithForm()
  expect(getSent(site)).toEqual(['a.jpg', 'b.jpg', 'b.jpg'])
})

it('deletes a removed photo whose response got lost only if the site has it', async () => {
  const site = mockSite()
  mockDialogs()
  const photos = await addUnanswered(site)
  expect([await photos.remove(0), await photos.remove(0)]).toEqual([true, true])
  expect(site.asked('photo/delete')).toHaveLength(1)
})

it('uploads no photo that is being removed', async () => {
  const site = mockSite()
  mockDialogs()
  const photos = await addUnanswered(site)
  const removed = photos.remove(1)
  await photos.saveWithForm()
  await removed
  expect(getSent(site)).toEqual(['a.jpg', 'b.jpg'])
})

/** Opens the form that adds photos to an ad. Stopping its `scope` closes the form. */
function openAddPhotos() {
  const scope = effectScope()
  return { scope, photos: scope.run(() => addPhotos.make({ id: '1201' }))!.data.photos as ListingPhotos }
}

it('does not restore a photo that is being removed in the next form', async () => {
  const site = mockSite()
  mockDialogs()
  const first = openAddPhotos()
  site.next('classified/upload', { change: () => undefined })
  first.photos.add('blob:http://localhost/a')
  await expect.poll(() => first.photos.isProcessing).toBe(false)
  const removed = first.photos.remove(0)
  first.scope.stop()
  const next = openAddPhotos()
  await removed
  await new Promise(done => setTimeout(done))
  expect(next.photos.items).toEqual([])
  next.scope.stop()
})

it('deletes a photo once, also if the form reloads meanwhile', async () => {
  const site = mockSite()
  site.next('classified/photo_delete', { reply: {} })
  const photos = new ListingPhotos('1202')
  const taps = [1, 2].map(() => {
    photos.showLoaded([{ iPhotoId: 5 }, { iPhotoId: 6 }])
    return photos.remove(0)
  })
  await Promise.all(taps)
  expect(site.asked('classified/photo_delete')).toHaveLength(1)
  expect(photos.items.map(({ id }) => id)).toEqual([6])
})

it('no longer shows a photo that was already deleted on another device once the site has refused to delete it', async () => {
  const site = mockSite()
  mockDialogs()
  const form = classifiedForm.make({ id: '1202' })
  await expect.poll(() => form.isReady).toBe(true)
  const { photos } = form.shownFields.at(-1)!.inputProps as { photos: ListingPhotos }
  const { id } = photos.items[1]!
  const removeElsewhere = { api: 'classified/photo_delete', method: 'POST', token: 'sample-token' }
  await site.handle({ ...removeElsewhere, data: { iListingId: 1202, iPhotoId: id } })
  site.next('classified/photo_delete', 'refuse')
  expect(await photos.remove(1)).toBe(false)
  await expect.poll(() => photos.items.map(photo => photo.id)).not.toContain(id)
})

it('restores only the refused photo after the member has left the form, and only once the upload has ended', async () => {
  const site = mockSite()
  mockDialogs()
  const first = openAddPhotos()
  site.next('classified/upload', 'refuse')
  for (const name of ['a', 'b']) first.photos.add(`blob:http://localhost/${name}`)
  await Promise.resolve()
  first.scope.stop()
  const next = openAddPhotos()
  await Promise.resolve()
  expect([first.photos.isProcessing, next.photos.items]).toEqual([true, []])
  await expect.poll(() => next.photos.items).toHaveLength(1)
  await next.photos.saveWithForm()
  expect(getSent(site)).toEqual(['a.jpg', 'b.jpg', 'a.jpg'])
  next.scope.stop()
})

it('uploads the missing photos with "Save" if the phone has ended the app during their upload', async () => {
  const site = mockSite()
  const photos = new ListingPhotos('1201')
  site.next('classified/upload', { reply: new Promise(() => {}) })
  for (const name of ['a', 'b']) photos.add(`blob:http://localhost/${name}`)
  await expect.poll(() => getSent(site)).toEqual(['a.jpg'])
  await reopen(photos).saveWithForm()
  expect(getSent(site)).toEqual(['a.jpg', 'a.jpg', 'b.jpg'])
})

it('uploads cancelled photos only with "Save", also in the next form, and if they were still waiting', async () => {
  const site = mockSite()
  mockDialogs()
  const photos = new ListingPhotos('1201')
  site.next('classified/upload', { reply: new Promise(() => {}) })
  for (const name of ['a', 'b']) photos.add(`blob:http://localhost/${name}`)
  await expect.poll(() => getSent(site)).toEqual(['a.jpg'])
  cancelTransfers()
  await expect.poll(() => photos.isProcessing).toBe(false)
  photos.add('blob:http://localhost/c')
  await expect.poll(() => photos.isProcessing).toBe(false)
  expect(getSent(site)).toEqual(['a.jpg', 'c.jpg'])
  await reopen(photos).saveWithForm()
  expect(getSent(site)).toEqual(['a.jpg', 'c.jpg', 'a.jpg', 'b.jpg'])
})

it('saves once the photos have arrived that were still being read at the tap on "Save"', async () => {
  const site = mockSite()
  mockDialogs()
  const push = vi.spyOn(router, 'push').mockResolvedValue()
  push.mockClear()
  const form = addPhotos.make({ id: '1201' })
  const { photos } = form.data
  photos.add('blob:http://localhost/a')
  await expect.poll(() => photos.isProcessing).toBe(false)
  site.next('classified/upload', 'slow')
  const reading = new Promise(done => setTimeout(done))
  void trackPickedPhoto(reading.then(() => photos.add('blob:http://localhost/b')))
  await form.save()
  expect(getSent(site)).toEqual(['a.jpg', 'b.jpg'])
  expect(push).toHaveBeenCalledExactlyOnceWith('/app/classified/1201')
})

it('keeps the main photo of the site if the member selects another one, which is then deleted elsewhere', async () => {
  const site = mockSite()
  const { alert } = mockDialogs()
  const vm = classifiedForm.make({ id: '1202' })
  await expect.poll(() => vm.isReady).toBe(true)
  vm.data.iMainPhotoId = 12_021
  const photos = new ListingPhotos('1202')
  photos.showLoaded(vm.reply.aPhotos)
  expect(await photos.remove(1)).toBe(true)
  await vm.load()
  await vm.save()
  expect(alert).not.toHaveBeenCalled()
  expect(site.asked('classified/update')).toMatchObject([{ iMainPhotoId: 12_020 }])
})
