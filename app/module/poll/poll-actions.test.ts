import { expect, it, onTestFinished } from 'vitest'
import { mockSite } from '../../../site/testing'
import { filterShown } from '@/global/dialog/overlay'
import { updatePerms } from '@/global/session/permissions'
import { $viewer } from '@/global/session/viewer'
import { Poll } from './poll'
import { PollActions } from './poll-actions'

const all = ['poll.edit', 'poll.delete']

it.each([
  ['its owner', { iUserId: '1' }, all, 'Share, Close Poll, Edit Privacy, Delete Poll'],
  ['the owner of a closed one', { iUserId: 1, bIsClosed: 1 }, all, 'Share, Open Poll, Edit Privacy, Delete Poll'],
  ['an owner whom the site lets change nothing', { iUserId: 1 }, [], 'Share'],
  ['others', { iUserId: 2 }, all, 'Share, Report'],
])('offers %s what they can do with a poll', async (_who, fields, rights, texts) => {
  const site = mockSite()
  site.next('core/allows', { reply: Object.fromEntries(rights.map(right => [right, 1])) })
  await updatePerms()
  $viewer.set({ iUserId: 1 })
  onTestFinished($viewer.reset)
  const vm = new PollActions(Poll.from({ iPollId: 7, ...fields }), () => {})
  expect(
    filterShown(vm.getActions())
      .map(({ text }) => text)
      .join(', '),
  ).toBe(texts)
})
