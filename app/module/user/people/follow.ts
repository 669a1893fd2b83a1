import type { Toggle } from '@/global/base/item/toggle'
import { changeByGet } from '@/global/request/send'
import type { Member, User } from '../user'

export const follow: Toggle<User> = {
  on: 'user/follow',
  off: 'user/unfollow',
  flag: 'bIsFollowing',
  count: 'iFollowers',
  data: member => ({ iUserId: member.getId() }),
  options: changeByGet,
}

/** Follows a category of articles. The site calls this joining a channel. */
export const joinChannel: Toggle<Member> = {
  on: 'user/joinChannel',
  off: 'user/leaveChannel',
  flag: 'bIsFollowing',
  count: 'iFollowers',
  data: channel => ({ iChannelId: channel.getId() }),
  options: changeByGet,
}
