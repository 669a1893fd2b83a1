import { createApp, h } from 'vue'
import { expect, it, onTestFinished, vi } from 'vitest'
import { mockDialogs, mockSite } from '../../../../site/testing'
import * as camera from '@/global/file/camera'
import { $history } from '@/global/navigation/router'
import { updatePerms } from '@/global/session/permissions'
import FormFields from '@/global/ui/form/form-fields.vue'
import addVideo from './add-video'
import { getVideoHost } from './video-link'

it.each([
  ['https://youtu.be/a1B2c3D4e_-', 1],
  ['HTTP://www.youtube.com/embed/a1B2c3D4e_-', 1],
  ['https://youtube.com/v/a1B2c3D4e_-?t=30', 1],
  ['https://www.youtube.com/watch?list=5&v=a1B2c3D4e_-&t=3', 1],
  ['https://youtu.be/a1B2c3D4e_- ', 3],
  ['https://youtu.be/short', 3],
  ['https://m.youtube.com/watch?v=a1B2c3D4e_-', 3],
  ['https://example.org/?u=youtu.be/a1B2c3D4e_-', 3],
  ['https://www.vimeo.com/12345', 2],
  ['see https://vimeo.com/12345/more', 2],
  ['https://vimeo.com/12345?h=1', 3],
  ['https://vimeo.com/12345x', 3],
  ['https://vimeo.com/channels/12345', 3],
  ['ftp://example.org/clip', 3],
  ['www.youtube.com/watch?v=a1B2c3D4e_-', undefined],
  ['https:// youtu.be/a1B2c3D4e_-', undefined],
])('takes "%s" for a link of type %s', (link, type) => {
  expect(getVideoHost(link)).toBe(type)
})

it('sends a link, or a file that has taken its place, with the item it belongs to', async () => {
  const site = mockSite()
  const { alert } = mockDialogs()
  vi.spyOn($history, 'back').mockReturnValue()
  const form = addVideo.make({ sParentType: 'vtlistings_listing', iParentId: '7' })
  await expect.poll(() => form.isReady).toBe(true)
  await form.save()
  form.data.title = 'Tea'
  await form.save()
  expect(alert.mock.calls).toEqual([['Video title is required'], ['Please select video']])

  const sent = {
    sVideoSource: 'url',
    sUrl: 'https://vimeo.com/5',
    sPath: '',
    type: 2,
    title: 'Tea',
    parent_id: '7',
    parent_type: 'vtlistings_listing',
    description: '',
    tags: '',
    category_id: 0,
    auth_view: 'everyone',
    auth_comment: 'everyone',
    search: 1,
  }
  form.data.sUrl = sent.sUrl
  site.next('video/create', 'refuse')
  await form.save()
  expect(Object.entries(site.asked('video/create')[0]!)).toEqual(Object.entries({ ...sent, videoUrl: '' }))

  form.data.sUrl = ''
  form.data.sPath = 'blob:clip'
  site.next('video/upload', { status: 413 })
  await form.save()
  await form.save()
  expect(alert.mock.calls.slice(2)).toEqual([['The site refused this.'], ['Can not upload video']])
  const file = {
    ...sent,
    sVideoSource: 'device',
    sUrl: '',
    sPath: 'blob:clip',
    type: '',
    category_id: '0',
    search: '1',
  }
  expect(Object.entries(site.asked('video/upload')[1]!).slice(0, 13)).toEqual(Object.entries(file))
  expect(site.calls.at(-1)!.files).toMatchObject([{ field: 'video', type: 'video/mp4' }])
})

it('keeps the link that the member has chosen while a video from the device was still being read', async () => {
  mockSite()
  await updatePerms()
  let endReading = (_path: string) => {}
  vi.spyOn(camera, 'pickVideo').mockReturnValue(new Promise(done => (endReading = done)))
  const form = addVideo.make()
  await expect.poll(() => form.isReady).toBe(true)
  const place = document.body.appendChild(document.createElement('div'))
  const app = createApp(() => h(FormFields, { fields: form.shownFields, modelValue: form.data }))
  app.mount(place)
  onTestFinished(() => app.unmount())
  const findButton = () => place.querySelector<HTMLElement>('[data-field=sPath] button')
  await expect.poll(findButton).toBeTruthy()
  findButton()!.click()
  form.data.sUrl = 'https://vimeo.com/5'
  endReading('blob:clip')
  await new Promise(done => setTimeout(done))
  expect(form.data).toMatchObject({ sUrl: 'https://vimeo.com/5', sPath: '' })
  expect(form.shownFields.map(({ name }) => name)).toContain('sUrl')
})
