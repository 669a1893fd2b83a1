import { expect, it, vi } from 'vitest'
import { mockDialogs, mockSite } from '../../../site/testing'
import { ListController } from '@/global/base/list/list-controller'
import { arrangeSheetRows } from '@/global/dialog/overlay'
import { Business } from './business'
import { BusinessActions } from './business-actions'
import type { View } from './directory/views'

it.each<[string, object, string, Partial<Record<View, string>>]>([
  ['somebody who can join', { bCanJoin: 1, bCanClaim: '0' }, 'Join Business', { all: '', my_claiming: 'Delete Claim' }],
  [
    'somebody who can claim the page',
    { bCanClaim: 1, bCanReport: true, bCanMessageOwner: 1 },
    'Claim Business, Report Business, Message Owner',
    { all: 'Claim Business', my_favourite: 'Unfavourite', my_following: 'Unfollow' },
  ],
  [
    'somebody whose claim was denied',
    { bIsClaiming: true, sClaimingStatus: 'denied' },
    'Delete Claim',
    { my_claiming: 'Delete Claim' },
  ],
  ['somebody whose claim was approved', { bIsClaiming: 1, sClaimingStatus: 'approved' }, '', { my_claiming: '' }],
  [
    'somebody who was invited and has also asked for an invitation',
    { bIsInvited: 1, bIsSentRequest: 1, bCanRequest: 1 },
    'Accept Invite, Ignore Invite, Cancel Invite Request, Request Invite',
    {},
  ],
  [
    'a member',
    { bCanLeave: 1, bCanLike: 1, bCanFollow: 1, bCanFavourite: 1, bCanShare: 1, bCanInvite: 1, bCanCheckin: 1 },
    'Leave Business, Like Business, Follow Business, Favourite Business, Share Business, Invite Friends, Check-in Here',
    {},
  ],
  [
    'a member who has liked and followed the page and made it a favourite',
    { bCanLike: 1, bIsLiked: 1, bCanFollow: 1, bIsFollowing: '1', bCanFavourite: 1, bIsFavourite: true },
    'Unlike Business, Unfollow Business, Unfavourite Business',
    {},
  ],
  [
    'the owner',
    { bCanEdit: 1, bCanOpenClose: 1, bCanDelete: 1, bCanReport: 1, sStatus: 'published' },
    'Edit Information, Update Cover Photo, Close Business, Report Business, Delete Business',
    { all: '', my: 'Edit Information, Update Cover Photo, Close Business, Delete Business' },
  ],
  ['the owner of a closed page', { bCanOpenClose: 1, sStatus: 'closed' }, 'Open Business', { my: 'Open Business' }],
  ['the owner of a page that is pending', { bCanOpenClose: 1, sStatus: 'pending' }, '', { my: '' }],
])('offers the right actions to %s', (_who, fields, onPage, inLists) => {
  const vm = new BusinessActions(Business.from({ iBusinessId: 7, ...fields }), () => {})
  /** Returns the texts in the order of the sheet, where deleting comes last. */
  const read = (actions: ReturnType<typeof vm.getActions>) =>
    arrangeSheetRows(actions.map(action => ({ run: () => {}, ...action })))
      .map(({ text }) => text)
      .join(', ')
  expect(read(vm.getActions())).toBe(onPage)
  for (const [view, shown] of Object.entries(inLists)) expect(read(vm.getRowActions(view as View))).toBe(shown)
})

it.each([
  [0, { bCanJoin: true, bCanRequest: false }],
  ['1', { bCanJoin: false, bCanRequest: true }],
])('lets a member who has left join again, even if the response forbids that', async (bIsRequireApproval, after) => {
  const site = mockSite()
  mockDialogs()
  const item = Business.from({ iBusinessId: 71, bCanLeave: true })
  const reply = { aItem: { bIsRequireApproval, bCanLeave: false, bCanJoin: false, bCanRequest: false } }
  site.next('vtbusinesspages/leave', { reply })
  await new BusinessActions(item, () => {}).leaveBusiness()
  expect(item).toMatchObject({ bCanLeave: false, ...after })
})

it('offers joining again only until the page is reloaded', async () => {
  mockSite().next('vtbusinesspages/leave', { reply: {} })
  mockDialogs()
  const item = Business.from({ iBusinessId: 71 })
  await new BusinessActions(item).leaveBusiness()
  expect(item.bCanJoin).toBe(true)
  expect(item.replaceFields({ iBusinessId: 71 }).bCanJoin).toBeUndefined()
})

it('keeps a page in the list of all pages after its claim was deleted', async () => {
  const site = mockSite()
  mockDialogs()
  const list = new ListController({ itemModel: Business, apiService: 'vtbusinesspages/fetch' })
  list.addNew([{ iBusinessId: 71 }, { iBusinessId: 72 }])
  const vm = new BusinessActions(Business.from({ iBusinessId: 71, bIsClaiming: 1 }), () => {})
  vi.spyOn(vm, 'openSheet').mockImplementation(async rows => {
    await rows.find(({ text }) => text === 'Delete Claim')!.run()
  })
  await vm.onItemSetting()
  expect(site.asked('vtbusinesspages/delete_claim')).toHaveLength(1)
  expect(list.items.map(item => item.getId())).toEqual([71, 72])
})
