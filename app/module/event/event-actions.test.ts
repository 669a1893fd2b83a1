import { watch } from 'vue'
import { expect, it, onTestFinished } from 'vitest'
import { mockDialogs, mockSite } from '../../../site/testing'
import { filterShown } from '@/global/dialog/overlay'
import { $viewer } from '@/global/session/viewer'
import { EventItem, Rsvp } from './event'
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
    filterShown(vm.getActions(isPage))
      .map(({ text }) => text)
      .join(', ')
  expect([read(false), read(true)]).toEqual([inLists, onPage])
})

it.each([
  ['sends both answers of somebody who changes their mind, and shows the newest', [], [Rsvp.maybe, Rsvp.no]],
  ['returns to the last answer that the site has taken', ['', 'refuse'], [Rsvp.maybe, Rsvp.no, Rsvp.maybe]],
  ['returns to the first if the site takes none', ['refuse', 'refuse'], [Rsvp.maybe, Rsvp.no, Rsvp.yes]],
] as const)('%s', async (_what, faults, shown) => {
  const site = mockSite()
  mockDialogs()
  const event = EventItem.from({ iEventId: 502, bIsMember: true, iRsvp: '2' })
  const seen: unknown[] = []
  watch(
    () => event.getRSVP(),
    answer => seen.push(answer),
    { flush: 'sync' },
  )
  const vm = new EventActions(event)
  for (const fault of faults) site.next('event/addrsvp', fault || { change: reply => reply })
  await Promise.all([vm.sendAnswer(Rsvp.maybe), vm.sendAnswer(Rsvp.no)])
  expect(site.asked('event/addrsvp').map(({ iRsvp }) => iRsvp)).toEqual([Rsvp.maybe, Rsvp.no])
  expect(seen).toEqual(shown)
})

it('lets a member leave right after an answer', async () => {
  const site = mockSite()
  mockDialogs()
  const event = EventItem.from({ iEventId: 503, bIsMember: true })
  const vm = new EventActions(event)
  site.next('event/addrsvp', 'slow')
  await Promise.all([vm.sendAnswer(Rsvp.maybe), vm.changeItem({ api: 'event/leave' })])
  expect(event.isMember()).toBe(false)
})
