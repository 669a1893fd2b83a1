import { expect, it, vi } from 'vitest'
import { makePhoto, photosOf } from '../../../../site/content/photos'
import { mockDialogs, mockSite } from '../../../../site/testing'
import { cancelTransfers } from '@/global/file/running-transfers'
import type { Form } from '@/global/base/form/form'
import { $history } from '@/global/navigation/router'
import { makePhotosForm } from '@/module/listing/media-forms'
import addPhotos from '@/module/business/edit/add-photos'
import addAlbum from './add-album'
import editAlbum from './edit-album'

/** Opens the form of an album, and picks two new photos. */
async function open() {
  const site = mockSite()
  mockDialogs()
  const back = vi.spyOn($history, 'back').mockReturnValue()
  back.mockClear()
  const form = editAlbum.make({ iAlbumId: '62', sItemType: 'album' })
  await expect.poll(() => form.isReady).toBe(true)
  for (const name of ['a', 'b']) form.data.photos.add(`blob:http://localhost/#/${name}.jpg`)
  const getSent = () => site.calls.flatMap(({ files }) => files.map(({ name }) => name)).join()
  return { site, form, back, getSent }
}

it('sends again only the photo that is missing, although another phone has added one meanwhile', async () => {
  const { site, form, back, getSent } = await open()
  photosOf(site).photos.unshift(makePhoto(site, { iAlbumId: 62, sTitle: 'c.jpg' }))
  site.next('photo/upload', { change: () => new Response('', { status: 504 }) })
  site.next('photo/upload', 'lose')
  await form.save()
  await expect
    .poll(() => form.data.photos.items.slice(-2).map(({ state }: any) => state))
    .toEqual(['sent', 'unanswered'])
  await form.save()
  expect(getSent()).toBe('a.jpg,b.jpg,b.jpg')
  expect(back).toHaveBeenCalledOnce()
})

it('sends no photo twice that has arrived although the member has cancelled it', async () => {
  const { site, form, back, getSent } = await open()
  site.next('photo/upload', { change: reply => (cancelTransfers(), reply) })
  await form.save()
  await form.save()
  expect(getSent()).toBe('a.jpg,b.jpg')
  expect(back).toHaveBeenCalledOnce()
})

it('sends the others although the site fails to tell whether one has arrived', async () => {
  const { site, form, getSent } = await open()
  site.next('photo/upload', 'lose')
  await form.save()
  form.data.photos.add('blob:http://localhost/#/c.jpg')
  site.next('photo/fetch_photo', { change: () => new Response('', { status: 500 }) })
  await form.save()
  expect(getSent()).toBe('a.jpg,b.jpg,c.jpg')
})

it.each([
  ['a business page', 'vtbusinesspages/upload_photo', () => addPhotos.make({ id: '72' })],
  ['an album', 'photo/upload', () => editAlbum.make({ iAlbumId: '62', sItemType: 'album' })],
  ['a listing', 'photo/upload', () => makePhotosForm('802')],
])(
  'deletes a photo of %s on the site if it was removed from the form after its upload got no response',
  async (_what, api, open) => {
    const site = mockSite()
    mockDialogs()
    const form: Form = open()
    await expect.poll(() => form.isReady).toBe(true)
    const { photos } = form.data
    const { length } = photos.items
    for (const name of ['a', 'b']) photos.add(`blob:http://localhost/#/${name}.jpg`)
    // The site receives the first photo, but not the second one.
    site.next(api, { change: () => undefined })
    site.next(api, 'lose')
    await form.save()
    photos.remove(length)
    photos.remove(length)
    await expect.poll(() => site.asked('photo/fetch_photo')).toHaveLength(2)
    await expect.poll(() => photosOf(site).photos.filter(({ sTitle }) => sTitle === 'a.jpg')).toEqual([])
    expect(site.asked('photo/delete')).toHaveLength(1)
    expect(photos.items).toHaveLength(length)
  },
)

it("looks for a photo whose upload got no response in the listing's album, not in a member's with the same id", async () => {
  const site = mockSite()
  mockDialogs()
  const form = addAlbum.make({ sParentType: 'vtlistings_listing', iParentId: '802' })
  await expect.poll(() => form.isReady).toBe(true)
  form.data.sTitle = 'Garden'
  form.data.photos.add('blob:http://localhost/#/a.jpg')
  site.next('photo/upload', 'lose')
  await form.save()
  await form.save()
  const iParentId = String(site.asked('photo/upload')[0]!.iAlbumId)
  expect(site.asked('photo/fetch_photo')).toMatchObject([{ iParentId, sParentType: 'vtlistings_album' }])
})

it.each([
  [['friend', 'everyone'], 'everyone'],
  [['registered', 'owner'], 'registered'],
  [[], 'everyone'],
])('if the site offers the audiences %j, selects "%s" for a new album', async (offered, sAuthView) => {
  const site = mockSite()
  mockDialogs()
  vi.spyOn($history, 'back').mockReturnValue()
  site.next('photo/formadd', { reply: { viewOptions: offered.map(id => ({ id, title: id })) } })
  const form = addAlbum.make()
  await expect.poll(() => form.isReady).toBe(true)
  form.data.photos.add('blob:http://localhost/#/a.jpg')
  await form.save()
  expect(site.asked('photo/albumcreate')).toMatchObject([{ sAuthView, sAuthComment: 'everyone' }])
})
