import { beforeAll, expect, it } from 'vitest'
import { mockSite } from '../../../site/testing'
import type { ItemAction } from '@/global/base/item/item-controller'
import { ListController } from '@/global/base/list/list-controller'
import { arrangeSheetRows } from '@/global/dialog/overlay'
import { updatePerms } from '@/global/session/permissions'
import { $viewer } from '@/global/session/viewer'
import { Group } from './group'
import { GroupActions } from './group-actions'
import { GroupMember } from './member/member'
import { GroupMemberActions } from './member/member-actions'

beforeAll(() => $viewer.set({ iUserId: 1 }))

const read = (actions: ItemAction[]) =>
  arrangeSheetRows(actions.map(action => ({ run: () => {}, ...action })))
    .map(({ text }) => text)
    .join(', ')

const others = 'Report, Share'

it.each([
  ['its owner', { iUserId: 1, actions: { bIsMember: true } }, 'Edit, Message Members, Invite, Share, Delete'],
  ['its owner, who is no member', { user: { id: '1' } }, 'Edit, Message Members, Invite, Share, Delete'],
  ['a member', { actions: { bIsMember: 1, bIsInvited: 1 }, bCanInvite: 1 }, `Leave Group, Invite, ${others}`],
  [
    'somebody who is invited and has asked',
    { actions: { bIsInvited: true, bRequestedMembership: true, bIsNeedApprove: true } },
    `Accept Invitation, Ignore Invitation, ${others}`,
  ],
  [
    'somebody who has asked',
    { actions: { bRequestedMembership: '1', bIsNeedApprove: 1 } },
    `Cancel Membership Request, ${others}`,
  ],
  ['a stranger who must ask', { actions: { bIsNeedApprove: true } }, `Request Membership, ${others}`],
  ['a stranger', { actions: { bIsMember: '0' } }, `Join, ${others}`],
  ['somebody whose relation is not told', { actions: null }, `Join, ${others}`],
])('offers %s what they can do', async (_who, fields, shown) => {
  mockSite()
  await updatePerms()
  const vm = new GroupActions(Group.from({ iGroupId: 7, iUserId: undefined, ...fields }), () => {})
  expect(read(vm.getActions())).toBe(shown)
})

it.each([
  ['a member', { bIsMember: true, bRequestedMembership: true }, 'Make officer, Remove'],
  ['an officer', { bIsMember: 1, bOfficer: 1 }, 'Demote officer, Remove'],
  ['somebody who asks', { bRequestedMembership: 1, bIsInvited: 1, bOfficer: 1 }, 'Accept Request, Deny Request'],
  ['somebody invited', { bIsInvited: true }, 'Remove Invitation'],
  ['somebody who has left', {}, ''],
])('lets the owner manage %s', (_who, actions, shown) => {
  const list = new ListController({ itemModel: GroupMember, apiService: 'group/members' })
  const vm = new GroupMemberActions(GroupMember.from({ iUserId: 2, actions }), new Group(), list)
  expect(read(vm.getActions())).toBe(shown)
})
