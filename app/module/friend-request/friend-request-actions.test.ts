import { expect, it } from 'vitest'
import { mockDialogs, mockSite } from '../../../site/testing'
import { makePost, postsOf } from '../../../site/content/posts'
import { relationsOf } from '../../../site/content/relations'
import { ListController } from '@/global/base/list/list-controller'
import { FeedController } from '@/module/activity/list/feed-list'
import { createFriendList } from '@/module/friend/friend'
import { FriendActions } from '@/module/friend/friend-actions'
import { Member, User } from '@/module/user/user'
import { FriendRequest } from './friend-request'
import { FriendRequestActions } from './friend-request-actions'

it('sends actions on a friend request and on the profile of its sender in the order of the taps', async () => {
  const site = mockSite()
  mockDialogs()
  site.next('friend/confirm', 'slow')
  const accepted = new FriendRequestActions(FriendRequest.from({ iResourceId: 9 })).onConfirm()
  await new FriendActions(User.from({ iUserId: 9 })).changeRelation('remove')
  await accepted
  expect(relationsOf(site).friends).not.toContain(9)
})

it('updates the lists of members and of friends under the window with the requests, but adds no posts to a feed there', async () => {
  const site = mockSite()
  const members = new ListController({ apiService: 'member/fetch', itemModel: Member })
  const friends = createFriendList()
  const feed = new FeedController({})
  await Promise.all([members, friends, feed].map(list => list.loadMore()))
  feed.setVisibleRows(() => feed.items)
  const [firstPost] = feed.items
  postsOf(site).unshift(makePost(site.newId(), 3, {}))
  await new FriendRequestActions(FriendRequest.from({ iResourceId: 9 })).onConfirm()
  await expect.poll(() => members.items.find(member => member.getId() === 9)).toMatchObject({ isFriend: true })
  await expect.poll(() => friends.items.map(friend => friend.getId())).toContain(9)
  expect(feed.items[0]).toBe(firstPost)
})

it('shows the posts of a new friend in a feed that was empty', async () => {
  const site = mockSite()
  postsOf(site).splice(0, Infinity, makePost(1, 9, {}))
  const feed = new FeedController({ actionFilter: 'friend' })
  await feed.loadMore()
  feed.setVisibleRows(() => feed.items)
  expect(feed.noItems).toBe(true)
  await new FriendRequestActions(FriendRequest.from({ iResourceId: 9 })).onConfirm()
  await expect.poll(() => feed.items).toHaveLength(1)
})
