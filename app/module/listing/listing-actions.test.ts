import { beforeEach, expect, it, onTestFinished, vi } from 'vitest'
import { mockDialogs, mockSite } from '../../../site/testing'
import { filterShown } from '@/global/dialog/overlay'
import * as permissions from '@/global/session/permissions'
import { $viewer } from '@/global/session/viewer'
import { Listing } from './listing'
import { ListingActions } from './listing-actions'

beforeEach(() => {
  $viewer.set({ iUserId: 1 })
  onTestFinished($viewer.reset)
})

const forEverybody = 'Email to friends, Like, Share'
const forOwner = 'Edit Listing, Add Photos, Add Videos, Transfer Owner'

it.each([
  [
    'the owner of a listing that is not approved',
    { iUserId: 1, sStatus: 'OPEN' },
    true,
    `${forOwner}, Delete Listing`,
    forEverybody,
  ],
  [
    'the owner of an open listing',
    { iUserId: '1', sStatus: 'OPEN', sApprovedStatus: 'approved' },
    true,
    `${forOwner}, Close Listing, Delete Listing`,
    forEverybody,
  ],
  [
    'the owner of a closed listing without permissions',
    { iUserId: 1, sStatus: 'closed', sApprovedStatus: 'APPROVED' },
    false,
    'Transfer Owner, Open Listing',
    'Email to friends, Like',
  ],
  ['another member', { iUserId: 2, bIsLiked: 1 }, true, '', 'Email to friends, Unlike, Share, Report, Mail to seller'],
  [
    'a member who follows the seller, without permissions',
    { iUserId: 2, bCanFollow: 1, bIsFollowing: 1 },
    false,
    '',
    'Email to friends, Like, Un-Follow seller, Mail to seller',
  ],
])('offers the right actions to %s', (_who, fields, may, inLists, onlyOnPage) => {
  vi.spyOn(permissions, 'getPerm').mockReturnValue(may)
  const vm = new ListingActions(Listing.from(fields), () => {})
  const read = (isPage: boolean) =>
    filterShown(vm.getActions(isPage))
      .map(({ text }) => text)
      .join(', ')
  expect([read(false), read(true)]).toEqual([inLists, [onlyOnPage, inLists].filter(text => text).join(', ')])
})

it('changes the fields of a listing that was closed or whose seller is followed, because the responses lack them', async () => {
  const site = mockSite()
  const { toast, alert } = mockDialogs()
  const vm = new ListingActions(Listing.from({ iListingId: 801, sStatus: 'OPEN' }), () => {})
  site.next('vtlisting/close', 'refuse')
  await vm.onOpenListing(false)
  expect([vm.item.getListingStatus(), alert.mock.calls]).toEqual(['Open', [['The site refused this.']]])
  await vm.onOpenListing(false)
  site.next('vtlisting/follow_seller', { reply: { message: 'Hello' } })
  await vm.onFollowSeller()
  expect([vm.item.getListingStatus(), vm.item.isFollowing()]).toEqual(['Closed', true])
  expect(toast.mock.calls.flat()).toEqual(['Successfully closed listing', 'Hello'])
})

it.each([
  ['ana@example.com', 'mailto:ana@example.com'],
  [
    'ana@example.com,all@example.com?bcc=x@example.com',
    'mailto:ana@example.com%2Call%40example.com%3Fbcc%3Dx%40example.com',
  ],
  [null, 'mailto:'],
])('addresses a mail only to the seller %s', (sSellerEmail, address) => {
  const open = vi.spyOn(window, 'open').mockReturnValue(null)
  new ListingActions(Listing.from({ sSellerEmail }), () => {}).onMailToSeller()
  expect(open).toHaveBeenCalledWith(address, '_self')
})

it('has no description if the text contains only tags', () => {
  expect(Listing.from({ sDesc: '<p><br></p>' }).getDescription()).toBe('')
})
