import { expect, it } from 'vitest'
import { mockDialogs, mockSite } from '../../../../site/testing'
import { Network, toggleMembership } from './network'

const no = { error_code: 1, error_message: 'Members only' }

it.each<[reply: object, before: [member: 0 | 1, count: number], said: string, after: [member: boolean, count: number]]>(
  [
    [{}, [0, 5], 'Joined successfully!', [true, 6]],
    [no, [0, 5], 'Can not join this network', [false, 5]],
    [{}, [1, 6], 'You have left this network', [false, 5]],
    [{ message: 'Bye' }, [1, 6], 'Bye', [false, 5]],
    [no, [1, 6], 'Members only', [true, 6]],
    [{ error_code: 1 }, [1, 6], 'Can not leave this network', [true, 6]],
  ],
)('follows the reply %j', async (reply, [bIsMember, iMemberCount], said, [isMember, count]) => {
  const site = mockSite()
  const { alert, toast } = mockDialogs()
  const api = bIsMember ? 'network/leave_network' : 'network/join_network'
  site.next(api, { reply })
  const network = Network.from({ iNetworkId: 3, bIsMember, iMemberCount })
  const answered = toggleMembership(network)
  await toggleMembership(network)
  await answered
  expect(site.asked(api)).toEqual([{ iNetworkId: 3 }])
  expect([...alert.mock.calls, ...toast.mock.calls]).toEqual([[said]])
  expect([network.isMember(), network.getTotalMember()]).toEqual([isMember, count])
})
