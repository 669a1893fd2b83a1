import { expect, it, vi } from 'vitest'
import { useDialogs, useSite } from '../../../site/testing'
import { ListController } from '@/global/base/list/list-controller'
import { getSheetRows } from '@/global/dialog/overlay'
import { Business } from './business'
import { BusinessActions } from './business-actions'
import type { View } from './directory/views'

it.each<[string, object, string, Partial<Record<View, string>>]>([
  ['a stranger', { bCanJoin: 1, bCanClaim: '0' }, 'Join Business', { all: '', my_claiming: 'Delete Claim' }],
  [
    'somebody who may claim it',
    { bCanClaim: 1, bCanReport: true, bCanMessageOwner: 1 },
    'Claim Business, Report Business, Message Owner',
    { all: 'Claim Business', my_favourite: 'Unfavourite', my_following: 'Unfollow' },
  ],
  [
    'somebody whose claim waits',
    { bIsClaiming: true, sClaimingStatus: 'denied' },
    'Delete Claim',
    { my_claiming: 'Delete Claim' },
  ],
  ['somebody whose claim was granted', { bIsClaiming: 1, sClaimingStatus: 'approved' }, '', { my_claiming: '' }],
  [
    'somebody invited who has asked, too',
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
    'a member who has done it all',
    { bCanLike: 1, bIsLiked: 1, bCanFollow: 1, bIsFollowing: '1', bCanFavourite: 1, bIsFavourite: true },
    'Unlike Business, Unfollow Business, Unfavourite Business',
    {},
  ],
  [
    'its owner',
    { bCanEdit: 1, bCanOpenClose: 1, bCanDelete: 1, bCanReport: 1, sStatus: 'published' },
    'Edit Information, Update Cover Photo, Close Business, Report Business, Delete Business',
    { all: '', my: 'Edit Information, Update Cover Photo, Close Business, Delete Business' },
  ],
  ['the owner of a closed one', { bCanOpenClose: 1, sStatus: 'closed' }, 'Open Business', { my: 'Open Business' }],
  ['the owner of a new one', { bCanOpenClose: 1, sStatus: 'pending' }, '', { my: '' }],
])('offers %s what they can do', (_who, fields, onPage, inLists) => {
  const vm = new BusinessActions(Business.from({ iBusinessId: 7, ...fields }), () => {})
  const read = (actions: ReturnType<typeof vm.getActions>) =>
    getSheetRows(actions.map(action => ({ run: () => {}, ...action })))
      .map(({ text }) => text)
      .join(', ')
  expect(read(vm.getActions())).toBe(onPage)
  for (const [view, shown] of Object.entries(inLists)) expect(read(vm.getRowActions(view as View))).toBe(shown)
})

it.each([
  [0, { bCanJoin: true, bCanRequest: false }],
  ['1', { bCanJoin: false, bCanRequest: true }],
])('lets whoever has left come back, whatever the site says', async (bIsRequireApproval, after) => {
  const site = useSite()
  useDialogs()
  const item = Business.from({ iBusinessId: 71, bCanLeave: true })
  const reply = { aItem: { bIsRequireApproval, bCanLeave: false, bCanJoin: false, bCanRequest: false } }
  site.next('vtbusinesspages/leave', { reply })
  await new BusinessActions(item, () => {}).leaveBusiness()
  expect(item).toMatchObject({ bCanLeave: false, ...after })
})

it('believes the site, too, once a page that was left is read again', async () => {
  useSite().next('vtbusinesspages/leave', { reply: {} })
  useDialogs()
  const item = Business.from({ iBusinessId: 71 })
  await new BusinessActions(item).leaveBusiness()
  expect(item.bCanJoin).toBe(true)
  expect(item.replaceFields({ iBusinessId: 71 }).bCanJoin).toBeUndefined()
})

it('leaves a page in the directory whose claim was taken back', async () => {
  const site = useSite()
  useDialogs()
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
