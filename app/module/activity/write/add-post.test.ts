import { effectScope } from 'vue'
import { expect, it, vi } from 'vitest'
import { mockDialogs, mockSite } from '../../../../site/testing.ts'
import * as overlay from '@/global/dialog/overlay'
import * as camera from '@/global/file/camera'
import { $globalData } from '@/global/session/global-data'
import { sessionBegins, startSession } from '@/global/session/session'
import { Location } from '@/module/location/location'
import { NEW_POST } from '../post/post'
import { AddPost } from './add-post'
import { getAudienceFields } from './audience'
import { toMentionText } from './mention-text'

const cafe = Location.from({ name: 'Café', geometry: { location: { lat: 37, lng: -8 } } })
const place = { sType: 'location', place: cafe } as const
const deviceVideo = { sType: 'video_upload', sPath: 'file:///run' } as const
const webVideo = { sType: 'video', iVideoId: 4, iPhotoId: 5, sTitle: 'Run', sDescription: '' } as const
const onGroup = { sSubjectType: 'group', iSubjectId: '7', sContent: 'Hello' }

it.each([
  ['a video from the device', true, deviceVideo, 'feed/post', { ...onGroup, upload_video: '1', title: 'Untitled' }],
  [
    'a video from the device on a simpler site',
    false,
    deviceVideo,
    'video/upload',
    { parent_type: 'group', parent_id: '7', status_text: 'Hello', title: 'Untitled' },
  ],
  [
    'a place on a simpler site',
    false,
    place,
    'user/checkin',
    { sLocation: 'Café', fLatitude: 37, fLongitude: -8, iUserId: '7', sStatus: 'Hello' },
  ],
  [
    'a video from the web',
    true,
    webVideo,
    'feed/post',
    { ...onGroup, aAttachment: { video_id: 4, photo_id: 5, title: 'Run', description: '', type: 'video' } },
  ],
])('posts %s, and no trace of it after it was removed', async (_what, isAdvFeed, item, api, sent) => {
  const site = mockSite()
  const { alert } = mockDialogs()
  startSession({ token: 'sample-token', iUserId: 1 })
  site.next('feed/form_add', { reply: { isAdvFeed } })
  const vm = new AddPost('default', 'group', '7')
  vi.spyOn(vm, 'goBack').mockReturnValue()
  vm.onWrite(toMentionText('Hello'))
  vm.attachments.attachmentItem = item

  site.next(api, 'refuse')
  await vm.onSave()
  expect(alert).toHaveBeenCalledWith('The site refused this.')
  expect(site.asked(api)).toEqual([expect.objectContaining(sent)])
  expect(vm.attachments.attachmentItem).toEqual(item)

  vm.attachments.removeAttachment()
  await vm.onSave()
  expect(site.asked('feed/post').at(-1)).toEqual({
    ...onGroup,
    body_html: 'Hello',
    friendValues: [],
    ...getAudienceFields([]),
  })
  expect(vm.goBack).toHaveBeenCalledOnce()
})

it('sends a place together with the chosen audience, even if the place was chosen first', async () => {
  const site = mockSite()
  mockDialogs()
  startSession({ token: 'sample-token', iUserId: 1 })
  vi.spyOn(overlay, 'openModal').mockResolvedValueOnce(cafe as never)
  // Without this response, the form doesn't know yet whether the site supports audiences.
  site.next('feed/form_add', 'lose')
  const vm = new AddPost('location')
  vi.spyOn(vm, 'goBack').mockReturnValue()
  await expect.poll(() => vm.attachments.attachmentItem).toBeTruthy()
  await vm.load()
  // The member chooses another place instead.
  vi.spyOn(overlay, 'openModal').mockResolvedValueOnce(Location.from({ name: 'Bar' }) as never)
  await vm.onAddLocation()
  vm.onWrite(toMentionText('Hello'))
  vm.privacyList = [{ type: 'general', id: 2, label: 'Only me' }]
  await vm.onSave()
  expect(site.asked('feed/post')).toMatchObject([{ checkinValue: 'Bar', SPRI_GE: [2] }])
  expect(site.asked('user/checkin')).toEqual([])
})

it.each([
  ['a text', undefined, true],
  ['a video that the site has yet to process', deviceVideo, false],
])('has the feed scroll to a new post if it is there already: %s', async (_what, item, isThere) => {
  mockSite()
  mockDialogs()
  const vm = new AddPost('default')
  vi.spyOn(vm, 'goBack').mockReturnValue()
  vm.onWrite(toMentionText('Hello'))
  vm.attachments.attachmentItem = item
  $globalData.set(NEW_POST, false)
  await vm.onSave()
  expect(vm.goBack).toHaveBeenCalledOnce()
  expect($globalData.get(NEW_POST)).toBe(isThere)
})

it('restores a text with its audience after the phone has ended the app, and says that its photo is missing', async () => {
  const site = mockSite()
  const { alert } = mockDialogs()
  startSession({ token: 'sample-token', iUserId: 1 })
  const open = () => {
    const scope = effectScope()
    return { vm: scope.run(() => new AddPost('default'))!, scope }
  }
  const { vm, scope } = open()
  await Promise.resolve()
  vm.onWrite(toMentionText('Hello'))
  vm.privacyList = [{ type: 'general', id: 2, label: 'Only me' }]
  vm.attachments.attachmentItem = { sType: 'photo', sPath: 'file:///run.jpg' }
  vi.spyOn(document, 'hidden', 'get').mockReturnValue(true)
  document.dispatchEvent(new Event('visibilitychange'))
  scope.stop()

  // The app is started again.
  sessionBegins.emit()
  const { vm: next } = open()
  vi.spyOn(next, 'goBack').mockReturnValue()
  await Promise.resolve()
  await next.onSave()
  expect(site.asked('feed/post')).toMatchObject([{ sContent: 'Hello', SPRI_GE: [2] }])
  expect(alert.mock.calls.flat().join()).toContain('photo or video is missing')
  vi.restoreAllMocks()
})

it.each([
  [
    'video with its audience',
    { privacyList: [{ type: 'general', id: 2, label: 'Only me' }] },
    deviceVideo,
    { upload_video: '1', SPRI_GE: '[2]' },
  ],
  [
    'text with its mentions',
    { statusText: { text: 'Hello Ana', mentions: [{ type: 'user', id: 2, title: 'Ana', at: 6 }] } },
    undefined,
    { sContent: 'Hello [x=user@2]Ana[/x]' },
  ],
])('sends a restored %s, even if the site’s features can’t be loaded', async (_what, entered, item, sent) => {
  const site = mockSite()
  mockDialogs()
  startSession({ token: 'sample-token', iUserId: 1 })
  const scope = effectScope()
  const vm = scope.run(() => new AddPost('default'))!
  await expect.poll(() => vm.canChooseAudience).toBe(true)
  vm.onWrite(toMentionText('Hello'))
  Object.assign(vm, entered)
  vm.attachments.attachmentItem = item
  scope.stop()

  site.next('feed/form_add', 'lose')
  site.next('feed/form_add', 'lose')
  const next = new AddPost('default')
  vi.spyOn(next, 'goBack').mockReturnValue()
  await expect.poll(() => next.error).toBeTruthy()
  expect(next.canChooseAudience).toBe(true)
  await next.onSave()
  expect(site.asked('video/upload')).toEqual([])
  expect(site.asked('feed/post')).toEqual([expect.objectContaining(sent)])
})

it.each([
  ['photo', 'getPicture', 'photo/upload', 'onAddPhoto'],
  ['video', 'pickVideo', 'feed/post', 'onAddVideoFromDevice'],
] as const)('waits for a %s that is being chosen, and sends nothing without it', async (_what, pick, api, add) => {
  const site = mockSite()
  mockDialogs()
  startSession({ token: 'sample-token', iUserId: 1 })
  const vm = new AddPost('default')
  vi.spyOn(vm, 'goBack').mockReturnValue()
  vm.onWrite(toMentionText('Hello'))
  // At first, the member closes the library without a choice.
  for (const chosenPath of [undefined, 'file:///run.jpg']) {
    let closeLibrary = (_path?: string) => {}
    vi.spyOn(camera, pick).mockReturnValue(new Promise(done => (closeLibrary = done)))
    void vm.attachments[add]('PHOTOLIBRARY')
    const saving = vm.onSave()
    await new Promise(done => setTimeout(done, 20))
    expect(site.asked('feed/post')).toEqual([])
    closeLibrary(chosenPath)
    await saving
    expect(site.asked(api)).toHaveLength(chosenPath ? 1 : 0)
  }
  expect(vm.goBack).toHaveBeenCalledOnce()
})

it.each(['before', 'after'])(
  'keeps a photo that was chosen %s the site has said that a post can have no place beside it',
  async when => {
    const site = mockSite()
    const { alert } = mockDialogs()
    let sendFeatures = (_reply: object) => {}
    let choosePhoto = (_path: string) => {}
    site.next('feed/form_add', { change: () => new Promise(done => (sendFeatures = done)) })
    vi.spyOn(overlay, 'openModal').mockResolvedValueOnce(cafe as never)
    vi.spyOn(camera, 'getPicture').mockReturnValue(new Promise(done => (choosePhoto = done)))
    const vm = new AddPost('default')
    const addingPlace = vm.onAddLocation()
    const addingPhoto = vm.attachments.onAddPhoto('CAMERA')
    await expect.poll(() => site.asked('feed/form_add')).toHaveLength(1)
    if (when === 'before') choosePhoto('file:///run.jpg')
    sendFeatures({ isAdvFeed: false })
    await addingPlace
    choosePhoto('file:///run.jpg')
    await addingPhoto
    expect(vm.attachments.attachmentItem).toMatchObject({ sType: 'photo' })
    expect(alert).toHaveBeenCalledOnce()
  },
)
