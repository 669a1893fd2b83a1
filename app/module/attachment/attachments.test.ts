import { expect, it, onTestFinished, vi } from 'vitest'
import { mockDialogs, mockSite } from '../../../site/testing'
import { $modal } from '@/global/dialog/modal'
import { Cancelled } from '@/global/request/reply'
import { startSession } from '@/global/session/session'
import { trackPickedPhoto } from '@/global/visit/picks'
import { AddPost } from '@/module/activity/write/add-post'
import { toMentionText } from '@/module/activity/write/mention-text'
import { createMessageForm } from '@/module/message/write/compose'
import { Attachments } from './attachments'

function writePost() {
  const vm = new AddPost('default')
  vm.onWrite(toMentionText('Hello'))
  return { vm, attachments: vm.attachments, send: vm.onSave }
}

function writeMessage() {
  const attachments = new Attachments()
  const vm = createMessageForm({ sItemType: 'user', iItemId: '12', sName: 'Ana' }, attachments)
  Object.assign(vm.data, { sSubject: 'Hi', sText: 'Hello' })
  return { vm, attachments, send: vm.save }
}

it.each([
  ['post', writePost, 'feed/post'],
  ['message', writeMessage, 'message/compose'],
])('never sends a %s without its photo, also if the member has left the screen', async (_what, write, api) => {
  const site = mockSite()
  const { alert } = mockDialogs()
  startSession({ token: 'sample-token', iUserId: 1 })
  const { vm, attachments, send } = write()
  attachments.attachmentItem = { sType: 'photo', sPath: 'blob:photo#/1.jpg' }

  /** Returns the photos that were sent with a text until now. */
  const sendAndLeave = async () => {
    vm.closed = attachments.closed = false
    const sending = send()
    vm.closed = attachments.closed = true
    await sending
    return site.asked(api).map(post => post.aAttachment ?? post.attachmentData)
  }
  for (const fault of ['refuse', 'lose', { status: 413 }] as const) {
    site.next('photo/upload', fault)
    expect(await sendAndLeave()).toEqual([])
  }
  site.next(api, 'refuse')
  expect(await sendAndLeave()).toMatchObject([{ type: 'photo' }])
  expect(await sendAndLeave()).toMatchObject([{ type: 'photo' }, { type: 'photo' }])
  const refused = 'Not done: The site refused this.'
  // If the upload of the photo gets lost, the text hasn't been sent yet, so the message says that one can try again.
  expect(alert.mock.calls.flat()).toEqual([
    refused,
    'Not done: This could not be sent. Please try again.',
    'Not done: Can not upload file. Please try again later',
    refused,
  ])
  expect(site.asked('photo/upload')).toHaveLength(4)
})

it('sends a message without its photo if the member agrees to that, because the photo is still being read', async () => {
  const site = mockSite()
  const { confirm } = mockDialogs()
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const { attachments, send } = writeMessage()
  void attachments['attach'](trackPickedPhoto(new Promise<undefined>(() => {})))
  void send()
  await vi.advanceTimersByTimeAsync(61_000)
  expect(confirm).toHaveBeenCalledOnce()
  expect(site.asked('message/compose')).toHaveLength(1)
})

it('replaces a photo that has been read while the member was asked whether to pick another one', async () => {
  const { ask } = mockDialogs()
  const attachments = new Attachments()
  const toPhoto = (sPath = '') => ({ sType: 'photo', sPath }) as const
  let read = (_photo: string) => {}
  void attachments['attach'](trackPickedPhoto(new Promise<string>(done => (read = done))).then(toPhoto))
  ask.mockImplementation(async () => {
    read('blob:first')
    await expect.poll(() => attachments.attachmentItem).toBeDefined()
    return true
  })
  if (await attachments['canAdd']()) await attachments['attach'](Promise.resolve(toPhoto('blob:second')))
  expect(attachments.attachmentItem).toEqual(toPhoto('blob:second'))
})

it('uploads a photo only once if it has arrived, but the response was lost', async () => {
  const site = mockSite()
  mockDialogs()
  startSession({ token: 'sample-token', iUserId: 1 })
  const { attachments, send } = writePost()
  attachments.attachmentItem = { sType: 'photo', sPath: 'blob:photo#/179.jpg' }
  site.next('photo/upload', { change: () => new Response('', { status: 504 }) })
  await send()
  await send()
  expect(site.asked('photo/upload')).toHaveLength(1)
  expect(site.asked('feed/post')).toMatchObject([{ aAttachment: { photo_id: expect.any(Number) } }])
})

it('restores a link that was being looked up, but no photo that was still being taken', async () => {
  const site = mockSite()
  vi.spyOn($modal, 'prompt').mockResolvedValue({ buttonIndex: 1, input1: 'example.com' })
  const [closed, next] = [new Attachments(), new Attachments()]
  /** The form was closed, and is opened again. */
  const restore = () => next.restoreStored(JSON.parse(JSON.stringify(closed)))
  closed['pendingItem'] = Promise.resolve(undefined)
  restore()
  await expect(next.ensureAttachmentReady()).rejects.toBeInstanceOf(Cancelled)
  closed['pendingItem'] = undefined
  const restoreBeforeReply = (reply: unknown) => {
    restore()
    return reply as never
  }
  site.next('link/preview', { change: restoreBeforeReply })
  await closed.onAddLink()
  await next.ensureAttachmentReady()
  expect(next.attachmentItem).toMatchObject({ sType: 'core_link', sLink: 'http://example.com' })
})
