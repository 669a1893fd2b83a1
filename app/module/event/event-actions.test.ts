import { expect, it, onTestFinished } from 'vitest'
import { getShown } from '@/global/dialog/overlay'
import { $viewer } from '@/global/session/viewer'
import { EventItem } from './event'
import { EventActions } from './event-actions'

const answers = 'Attending, Maybe Attending, Not Attending'
const share = 'Share This Event'

it.each([
  ['its owner, whom the site lets change nothing', { iUserId: 1, bIsMember: true }, answers, share],
  ['a member', { bIsMember: 1, bCanInvite: 1 }, `${answers}, Leave Event`, `Leave Event, Invite Guests, ${share}`],
  ['a member who may not see it', { bIsMember: true, bCanView: false }, 'Leave Event', `Leave Event, ${share}`],
  [
    'somebody invited',
    { bIsInvited: true, bIsResourceApproval: 1 },
    'Accept Invite, Ignore Invite',
    `Accept Invite, Ignore Invite, ${share}`,
  ],
  ['a stranger', { bIsResourceApproval: '0' }, 'Join Event', `Join Event, ${share}`],
  ['a stranger who must ask', { bIsResourceApproval: '1' }, 'Request Invite', `Request Invite, ${share}`],
  [
    'a stranger who has asked',
    { bIsResourceApproval: 1, bOnRequest: true },
    'Cancel Invite Request',
    `Cancel Invite Request, ${share}`,
  ],
])('offers %s what they can do', (_who, fields, inLists, onPage) => {
  $viewer.set({ iUserId: 1 })
  onTestFinished($viewer.reset)
  const vm = new EventActions(EventItem.from({ iEventId: 7, iUserId: 2, ...fields }), () => {})
  const read = (isPage: boolean) =>
    getShown(vm.getActions(isPage))
      .map(({ text }) => text)
      .join(', ')
  expect([read(false), read(true)]).toEqual([inLists, onPage])
})
