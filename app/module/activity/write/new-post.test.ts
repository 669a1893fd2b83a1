import { expect, it, vi } from 'vitest'
import { useDialogs, useSite } from '../../../../site/testing.ts'
import { startSession } from '@/global/session/session'
import { Location } from '@/module/location/location'
import { NewPostCtrl } from './new-post'
import { write } from './written'

const cafe = Location.from({ name: 'Café', geometry: { location: { lat: 37, lng: -8 } } })
const place = { sType: 'location', place: cafe } as const
const file = { sType: 'video_upload', sPath: 'file:///run' } as const
const found = { sType: 'video', iVideoId: 4, iPhotoId: 5, sTitle: 'Run', sDescription: '' } as const
const onGroup = { sSubjectType: 'group', iSubjectId: '7', sContent: 'Hello' }

it.each([
  ['a video of the device', true, file, 'feed/post', { ...onGroup, upload_video: '1', title: 'Untitled' }],
  [
    'the same where the site knows less',
    false,
    file,
    'video/upload',
    { parent_type: 'group', parent_id: '7', status_text: 'Hello', title: 'Untitled' },
  ],
  [
    'a place where the site knows less',
    false,
    place,
    'user/checkin',
    { sLocation: 'Café', fLatitude: 37, fLongitude: -8, iUserId: '7', sStatus: 'Hello' },
  ],
  [
    'a video by its address',
    true,
    found,
    'feed/post',
    { ...onGroup, aAttachment: { video_id: 4, photo_id: 5, title: 'Run', description: '', type: 'video' } },
  ],
])('posts %s, and without it nothing of it', async (_what, isAdvFeed, item, api, sent) => {
  const site = useSite()
  const { alert } = useDialogs()
  startSession({ token: 'sample-token', iUserId: 1 })
  site.next('feed/form_add', { reply: { isAdvFeed } })
  const vm = new NewPostCtrl('default', 'group', '7')
  vi.spyOn(vm, 'goBack').mockReturnValue()
  vm.onWrite(write('Hello'))
  vm.attachments.attachmentItem = item

  site.next(api, 'refuse')
  await vm.onSave()
  expect(alert).toHaveBeenCalledWith('The site refused this.')
  expect(site.asked(api)).toEqual([expect.objectContaining(sent)])
  expect(vm.attachments.attachmentItem).toEqual(item)

  vm.attachments.removeAttachment()
  await vm.onSave()
  expect(Object.keys(site.asked('feed/post').at(-1)!).sort()).toEqual(
    ['SPRI_FL', 'SPRI_FR', 'SPRI_GE', 'SPRI_GR', 'SPRI_NE', 'body_html', 'friendValues', 'iSubjectId'].concat(
      'sContent',
      'sSubjectType',
    ),
  )
  expect(vm.goBack).toHaveBeenCalledOnce()
})
