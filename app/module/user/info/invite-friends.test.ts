import { expect, it, vi } from 'vitest'
import { mockDialogs, mockSite } from '../../../../site/testing.ts'
import { $history } from '@/global/navigation/router'
import inviteFriends from './invite-friends'

const invalid = 'Please enter a valid email address!'

it.each([
  ['a@example.com, b@example.com', 'a@example.com, b@example.com'],
  ['a@example.com\nb@example.com,\nc@example.com\n', 'a@example.com, b@example.com, c@example.com'],
  ['', undefined, 'Recipients can not be empty'],
  ['a@example.com b@example.com; c@example.com, ', 'a@example.com, b@example.com, c@example.com'],
  ['nobody, a@example.com, no one', undefined, invalid],
])('reads the recipients %j', async (typed, sent, said?: string) => {
  const site = mockSite()
  const { alert, toast } = mockDialogs()
  vi.spyOn($history, 'back').mockReturnValue()
  const form = inviteFriends.make()
  await expect.poll(() => form.isReady).toBe(true)
  // The form must not count as an edit. Otherwise, if it was opened again while it's being sent, it would begin with the
  // same recipients.
  expect(form.editedItemKey).toBeUndefined()
  const { sMessage } = form.data
  expect(sMessage).toBeTruthy()
  form.data.sRecipients = typed
  await form.save()
  expect(site.asked('user/inviteEmail')).toEqual(sent ? [{ sRecipients: sent, sMessage }] : [])
  expect(alert.mock.calls).toEqual(said ? [[said]] : [])
  expect(toast.mock.calls).toEqual(sent ? [['Your invitations have been sent.']] : [])
})
