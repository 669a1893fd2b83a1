import { effectScope } from 'vue'
import { expect, it, vi } from 'vitest'
import { mockDialogs, mockSite } from '../../../site/testing'
import * as camera from '@/global/file/camera'
import { cancelTransfers } from '@/global/file/running-transfers'
import { $modal } from '@/global/dialog/modal'
import { $history } from '@/global/navigation/router'
import { makePhotosForm, makeVideosEditor } from './media-forms'

/** The request arrives, but its response gets lost on the way. */
const loseResponse = { change: () => new Response('', { status: 504 }) }

/** Prepares a site for the test, and a function that opens the form with a listing's photos. */
function preparePhotos() {
  const site = mockSite()
  const back = vi.spyOn($history, 'back').mockReturnValue()
  back.mockClear()
  const { alert } = mockDialogs()
  const open = async () => {
    const form = makePhotosForm('802')
    await expect.poll(() => form.isReady).toBe(true)
    return form
  }
  return { site, back, alert, open }
}

it('accepts an empty response to a photo as success', async () => {
  const { site, back, alert, open } = preparePhotos()
  const form = await open()
  form.data.photos.add('blob:photo')
  site.next('photo/upload', { status: 200 })
  await form.save()
  expect(alert).not.toHaveBeenCalled()
  expect(back).toHaveBeenCalledOnce()
})

it('does not upload a photo again that has arrived although its response got lost', async () => {
  const { site, open } = preparePhotos()
  const form = await open()
  const { photos } = form.data
  const count = photos.items.length
  for (const name of ['a', 'b']) photos.add(`blob:${name}`)
  site.next('photo/upload', loseResponse)
  await form.save()
  await expect.poll(() => photos.items.map(({ id }: { id?: number }) => id).filter(Boolean)).toHaveLength(count + 2)
  await form.save()
  expect(site.asked('photo/upload')).toHaveLength(2)
})

it('does not upload a photo again that has arrived although the member has cancelled it', async () => {
  const { site, open } = preparePhotos()
  const form = await open()
  for (const name of ['a', 'b']) form.data.photos.add(`blob:http://localhost/#/${name}.jpg`)
  const cancelUpload = (reply: unknown) => {
    cancelTransfers()
    return reply
  }
  site.next('photo/upload', { change: cancelUpload })
  await form.save()
  await form.save()
  expect(site.calls.flatMap(({ files }) => files.map(({ name }) => name)).join()).toBe('a.jpg,b.jpg')
})

it('shows a photo only once whose response got lost before the member came back', async () => {
  const { site, open } = preparePhotos()
  const form = await open()
  const { length } = form.data.photos.items
  form.data.photos.add('blob:http://localhost/#/a.jpg')
  site.next('photo/upload', loseResponse)
  await form.save()
  const kept = JSON.parse(JSON.stringify(form.data.photos))
  const next = await open()
  next.data.photos.restoreStored(kept)
  expect(next.data.photos.items).toHaveLength(length + 1)
  await next.save()
  expect(site.asked('photo/upload')).toHaveLength(1)
})

it('sends a link that ends with a slash again if its video has not arrived', async () => {
  const site = mockSite()
  vi.spyOn($history, 'back').mockReturnValue()
  mockDialogs()
  const { form } = makeVideosEditor('801')
  await expect.poll(() => form.isReady).toBe(true)
  const links = ['https://example.org/1/', 'https://example.org/2/']
  for (const sUrl of links) form.data.videos.add(sUrl, { sUrl })
  // The first link is saved, and the second gets lost.
  site.next('video/create', { change: reply => reply })
  site.next('video/create', 'lose')
  const { reply } = form
  await form.save()
  await expect.poll(() => form.reply).not.toBe(reply)
  await form.save()
  expect(site.asked('video/create').map(({ sUrl }) => sUrl)).toEqual([...links, links[1]])
})

it('deletes videos before it adds new ones, and repeats only what has failed', async () => {
  const site = mockSite()
  const { alert, toast } = mockDialogs()
  vi.spyOn(console, 'warn').mockReturnValue()
  const back = vi.spyOn($history, 'back').mockReturnValue()
  back.mockClear()
  const { form, addLink, addFile } = makeVideosEditor('801')
  await expect.poll(() => form.isReady).toBe(true)
  const [first] = form.data.videos.items
  form.data.videos.remove(0)
  vi.spyOn(camera, 'pickVideo').mockResolvedValue('blob:clip')
  await addFile()
  vi.spyOn($modal, 'prompt').mockResolvedValue({ buttonIndex: 1, input1: 'https://vimeo.com/5' })
  await addLink()

  const getChanges = () => site.calls.map(({ api }) => api).filter(api => api.startsWith('video/'))
  site.next('video/delete_videos', 'refuse')
  await form.save()
  expect(getChanges()).toEqual(['video/delete_videos'])
  // A reply without a message or data.
  site.next('video/delete_videos', { status: 200 })
  site.next('video/upload', 'lose')
  await form.save()
  expect(alert.mock.calls.flat()).toEqual([
    'The site refused this.',
    'No answer has come. This may have arrived already.',
  ])
  expect(back).not.toHaveBeenCalled()
  await form.save()
  expect(getChanges()).toEqual([
    'video/delete_videos',
    'video/delete_videos',
    'video/upload',
    'video/upload',
    'video/create',
  ])
  expect(back).toHaveBeenCalledOnce()
  expect(toast.mock.calls.flat()).toEqual(['Your video was added.', 'Your video was added.'])

  expect(site.asked('video/delete_videos')[0]).toEqual({ aVideos: [first.id] })
  const parent = { parent_type: 'vtlistings_listing', parent_id: '801', video_type: 'profile_video' }
  expect(site.asked('video/create')).toEqual([
    {
      iVideoId: expect.any(Number),
      isNew: true,
      sUrl: 'https://vimeo.com/5',
      sVideoSource: 'url',
      type: 2,
      ...parent,
    },
  ])
  expect(site.asked('video/upload')[1]).toMatchObject({
    isNew: 'true',
    sPath: 'blob:clip',
    sVideoSource: 'device',
    ...parent,
  })
})

it('does not restore a link in a new form while it is still being sent', async () => {
  const site = mockSite()
  mockDialogs()
  vi.spyOn($modal, 'prompt').mockResolvedValue({ buttonIndex: 1, input1: 'https://vimeo.com/5' })
  const open = async () => {
    const scope = effectScope()
    const { form, addLink } = scope.run(() => makeVideosEditor('801'))!
    await expect.poll(() => form.isReady).toBe(true)
    return { form, addLink, close: () => scope.stop() }
  }
  const { form, addLink, close } = await open()
  await addLink()
  let respond = () => {}
  const responseTime = new Promise<void>(done => (respond = done))
  site.next('video/create', { change: reply => responseTime.then(() => reply) })
  const saving = form.save()
  close()
  const again = await open()
  expect(again.form.isUnsaved).toBe(false)
  respond()
  await saving
  expect(again.form.isUnsaved).toBe(false)
})

it('shows no message about a video after the member has left', async () => {
  const site = mockSite()
  const { toast } = mockDialogs()
  const { form, addLink } = makeVideosEditor('801')
  await expect.poll(() => form.isReady).toBe(true)
  vi.spyOn($modal, 'prompt').mockResolvedValue({ buttonIndex: 1, input1: 'https://vimeo.com/5' })
  await addLink()
  const saving = form.save()
  form.closed = true
  await saving
  expect(site.asked('video/create')).toHaveLength(1)
  expect(toast).not.toHaveBeenCalled()
})

it('uploads new photos although the response to the deletion of others got lost', async () => {
  const { site, back, open } = preparePhotos()
  const form = await open()
  const { photos } = form.data
  photos.remove(0)
  photos.add('blob:a')
  site.next('photo/delete_photos', loseResponse)
  // The site has deleted the photos, although its response got lost, and refuses to do so again.
  site.next('photo/delete_photos', 'refuse')
  const { reply } = form
  await form.save()
  await expect.poll(() => form.reply).not.toBe(reply)
  await form.save()
  expect(site.asked('photo/upload')).toHaveLength(1)
  expect(back).toHaveBeenCalledOnce()
})
