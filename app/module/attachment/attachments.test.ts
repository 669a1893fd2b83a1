import { expect, it, vi } from 'vitest'
import { mockDialogs, mockSite } from '../../../site/testing'
import { $modal } from '@/global/dialog/modal'
import { Cancelled } from '@/global/request/reply'
import { startSession } from '@/global/session/session'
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
])('sends a %s with its photo, or nothing of both, when the member has left meanwhile', async (_what, write, api) => {
  const site = mockSite()
  const { alert } = mockDialogs()
  startSession({ token: 'sample-token', iUserId: 1 })
  const { vm, attachments, send } = write()
  attachments.attachmentItem = { sType: 'photo', sPath: 'blob:photo#/1.jpg' }

  for (const [failing, fault, sent] of [
    ['photo/upload', 'refuse', []],
    ['photo/upload', 'lose', []],
    ['photo/upload', { status: 413 }, []],
    [api, 'refuse', [{ type: 'photo' }]],
    ['', 'refuse', [{ type: 'photo' }, { type: 'photo' }]],
  ] as const) {
    vm.closed = attachments.closed = false
    if (failing) site.next(failing, fault)
    const sending = send()
    vm.closed = attachments.closed = true
    await sending
    const posts = site.asked(api).map(post => post.aAttachment ?? post.attachmentData)
    expect(posts).toMatchObject(sent)
  }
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

it('sends no photo twice that has arrived without an answer', async () => {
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

it('looks up a link again for a new form, which gets no photo that was only on its way to the last one', async () => {
  const site = mockSite()
  vi.spyOn($modal, 'prompt').mockResolvedValue({ buttonIndex: 1, input1: 'example.com' })
  const [left, next] = [new Attachments(), new Attachments()]
  const moveOn = () => next.restoreAttachment(JSON.parse(JSON.stringify(left)))
  left.isProcessingAttach = true
  moveOn()
  await expect(next.waitForAttachment()).rejects.toBeInstanceOf(Cancelled)
  left.isProcessingAttach = false
  site.next('link/preview', { change: reply => (moveOn(), reply) })
  await left.onAddLink()
  await next.waitForAttachment()
  expect(next.attachmentItem).toMatchObject({ sType: 'core_link', sLink: 'http://example.com' })
})
