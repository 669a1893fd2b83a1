import { effectScope } from 'vue'
import { expect, test, vi } from 'vitest'
import { mockDialogs } from '../../../../site/testing'
import { $http2 } from '@/global/request/http2'
import { Cancelled, HttpError, Refusal, type Reply } from '@/global/request/reply'
import { toJsonWithoutFiles } from '@/global/visit/stored-entered'
import { Form } from './form'
import { Pictures } from './pictures'

/** A form with new pictures. The name of each one says what happens during its upload. */
function openForm(...names: string[]) {
  const sent: string[] = []
  const site = { isGood: false }
  const upload = async (src: string): Promise<Reply> => {
    expect(photos.items.filter(({ state }) => state === 'sending').map(photo => photo.src)).toEqual([src])
    sent.push(src)
    await Promise.resolve()
    if (src === 'leaving') scope.stop()
    if (site.isGood) return { iPhotoId: src }
    if (src === 'lost') throw new HttpError(0)
    if (src === 'cancelled') throw new Cancelled()
    if (src === 'refused') throw new Refusal('Too large')
    return { iPhotoId: src }
  }
  const deleteRemoved = vi.fn(async (_ids: unknown[]): Promise<Reply> => ({}))
  const announce = vi.fn(async () => {})
  const sendForm = vi.fn(async (_data: unknown): Promise<any> => ({ iAlbumId: 7 }))
  const scope = effectScope()
  vi.spyOn($http2, 'post').mockImplementation((_api, data) => sendForm(data))
  const photos = scope.run(() => new Pictures({ deleteRemoved, upload, announce }))!
  for (const name of names) photos.add(name)
  const next = vi.fn()
  const form = new Form({
    data: { title: 'Tea', photos },
    fields: [
      { name: 'title', label: 'Title' },
      { name: 'photos', label: 'Photos', kind: 'pictures' },
    ],
    api: 'album/create',
    body: ({ title }) => ({ title }),
    pictures: 'photos',
    next,
  })
  return { form, photos, sent, site, deleteRemoved, announce, sendForm, next, leave: () => scope.stop() }
}

test('uploads one after another, goes on after a failure, and sends only what is missing with the next save', async () => {
  const { alert } = mockDialogs()
  vi.spyOn(console, 'warn').mockReturnValue()
  const { form, photos, sent, site, announce, sendForm, next } = openForm('1', 'refused', 'lost', 'cancelled', '5')

  const run = form.save()
  expect(form.isProcessing).toBe(true)
  await form.save()
  await run
  expect(photos.items.map(({ state }) => state)).toEqual(['sent', 'failed', 'failed', 'interrupted', undefined])
  expect(alert).not.toHaveBeenCalled()

  photos.remove(3)
  await form.save()
  expect(alert.mock.calls).toEqual([['Too large']])
  expect([announce, next].map(step => step.mock.calls.length)).toEqual([0, 0])

  site.isGood = true
  await form.save()
  expect(sent.join()).toBe('1,refused,lost,cancelled,refused,lost,5,refused,lost')
  expect(announce.mock.calls).toEqual([[['1', 'refused', 'lost', '5'], { iAlbumId: 7 }]])
  expect(sendForm.mock.calls).toEqual([[{ title: 'Tea' }]])
  expect(next).toHaveBeenCalledOnce()
  expect(form.isProcessing).toBe(false)
})

test('deletes and uploads nothing if the form is refused, and deletes before it uploads', async () => {
  const { alert } = mockDialogs()
  const { form, photos, sent, deleteRemoved, sendForm, next } = openForm('new')
  photos.items.unshift({ id: 5, src: 'a' }, { id: 8, src: 'b' }, { id: 9, src: 'c' })
  photos.remove(1)
  photos.remove(0)
  sendForm.mockRejectedValueOnce(new Refusal('No name'))
  await form.save()
  expect([deleteRemoved.mock.calls.length, sent.length]).toEqual([0, 0])

  deleteRemoved.mockRejectedValueOnce(new Refusal())
  await form.save()
  expect(sent).toEqual(['new'])
  expect(alert.mock.calls.flat()).toEqual(['No name', 'This could not be sent. Please try again.'])
  photos.remove(0)
  await form.save()
  expect(deleteRemoved.mock.calls).toEqual([[[8, 5]], [[8, 5, 9]]])
  expect(next).toHaveBeenCalledOnce()
})

test('finishes the upload after the member has left, and announces the pictures that have arrived', async () => {
  mockDialogs()
  const { form, announce, sent } = openForm('1', 'leaving', '3')
  await form.save()
  expect(announce.mock.calls).toEqual([[['1', 'leaving', '3'], { iAlbumId: 7 }]])
  expect(sent).toEqual(['1', 'leaving', '3'])

  for (const [photo, times] of [
    ['refused', 0],
    ['2', 1],
  ] as const) {
    const { form, announce, leave } = openForm('refused', photo)
    await form.save()
    expect(announce).not.toHaveBeenCalled()
    leave()
    await expect.poll(() => announce).toHaveBeenCalledTimes(times)
  }
})

test('shows all pictures of a restored form, but uploads only the missing ones, and does not create the album again', async () => {
  mockDialogs()
  vi.spyOn(console, 'warn').mockReturnValue()
  const { form, photos, leave } = openForm('1', 'refused')
  await form.save()
  leave()
  const next = openForm()
  next.photos.restoreStored(JSON.parse(JSON.stringify(photos)))
  expect(next.photos.items).toMatchObject([{ src: '1', state: 'sent' }, { src: 'refused' }])
  next.site.isGood = true
  await next.form.save()
  expect([next.sendForm.mock.calls.length, next.sent]).toEqual([0, ['refused']])
})

test('does not show sent pictures again after the member has removed those that were refused', () => {
  const pictures = new Pictures({ upload: async () => ({}) })
  pictures.restoreStored([[{ src: '1', state: 'sent' }], []])
  expect(pictures.items).toEqual([])
})

test('keeps removed and added pictures after a reload, and removed ones also after a restart of the app', () => {
  const open = () => {
    const pictures = new Pictures({ upload: async () => ({}) })
    pictures.showLoaded([1, 2].map(id => ({ id, src: `/${id}.jpg` })))
    return pictures
  }
  const getAddresses = ({ items }: Pictures) => items.map(({ src }) => src)
  const photos = open()
  photos.remove(0)
  photos.add('blob:http://localhost/3')
  photos.showLoaded([1, 2, 4].map(id => ({ id, src: `/${id}.jpg` })))
  expect(getAddresses(photos)).toEqual(['/2.jpg', 'blob:http://localhost/3'])

  const next = open()
  next.restoreStored(JSON.parse(toJsonWithoutFiles(photos).text!))
  expect(getAddresses(next)).toEqual(['/2.jpg'])
  expect(next.toJSON()).toMatchObject([[{ id: 2 }], [1]])
})

test('does not upload a picture twice that has arrived just before the phone ended the app', async () => {
  const upload = vi.fn(async (_src: string) => ({}))
  const loadPictures = async () => [{ id: 5, src: '/5.jpg', title: '17.jpg' }]
  const pictures = new Pictures({ upload, loadPictures })
  pictures.restoreStored([[{ src: 'blob:a#/17.jpg', state: 'sending' }, { src: 'blob:a#/18.jpg' }], []])
  await pictures.saveWithForm({})
  expect(upload.mock.calls.map(([src]) => src)).toEqual(['blob:a#/18.jpg'])
})
