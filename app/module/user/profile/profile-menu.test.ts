import { expect, it, onTestFinished } from 'vitest'
import { mockSite } from '../../../../site/testing'
import { arrangeSheetRows } from '@/global/dialog/overlay'
import { addPackage } from '@/global/navigation/routes'
import { $viewer } from '@/global/session/viewer'
import user from '../main'
import { getProfileMenu } from './profile-menu'
import { ProfileActions } from './profile-actions'

const component = async () => ({ default: {} })
addPackage(user)
addPackage({
  name: 'later',
  screens: [
    { path: '/messages/add/:type/:id/:name?', component },
    { path: '/user_photos/:iUserId', component },
  ],
})

const lists = 'Following, Followers'
const mine = 'Edit My Photo, Edit Cover Photo, About, Friends, Photos, Posts'
const places = 'About, Friends, Mutual Friends, Photos, Posts'

it.each([
  ['oneself', { iUserId: 1 }, `Edit My Profile, ${lists}, ${mine}`],
  ['oneself as a mentor', { iUserId: '1', iLevelId: '10' }, `${lists}, Edit Personal Info, ${mine}`],
  ['a stranger', {}, `Follow, Report, Block, ${lists}, Add Friend, ${places}`],
  [
    'a friend, whatever was asked before',
    { isFriend: 1, isSentRequest: 1, isSentRequestBy: 1, bIsFollowing: '1' },
    `Unfollow, Report, Block, ${lists}, Send message, ${places}, Remove Friend`,
  ],
  [
    'somebody whom one has asked',
    { isSentRequest: true, isSentRequestBy: true },
    `Follow, Report, Block, ${lists}, Cancel Request, ${places}`,
  ],
  [
    'somebody who asks',
    { isFriend: '0', isSentRequestBy: 1 },
    `Follow, Report, Block, ${lists}, Accept Friend Request, Deny Friend Request, ${places}`,
  ],
  ['somebody blocked', { isBlocked: 1 }, `Follow, Report, Un-Block, ${lists}, Add Friend, ${places}`],
  ['somebody who hides', { bCanView: false }, `Follow, Report, Block, ${lists}, Add Friend`],
])('the menu of %s', (_who, member, entries) => {
  mockSite()
  $viewer.set({ iUserId: 1 })
  onTestFinished($viewer.reset)
  const vm = new ProfileActions('5')
  vm.item.merge(member)
  expect(
    arrangeSheetRows(getProfileMenu(vm))
      .map(({ text }) => text)
      .join(', '),
  ).toBe(entries)
})
