import type { Toggle } from '@/global/base/item/toggle'
import { changeByGet } from '@/global/request/send'
import { t } from '@/global/language/language'
import type { Member, User } from '../user'

const options = { ...changeByGet, failText: t('Cannot load data from server') }

export const follow: Toggle<User> = {
  on: 'user/follow',
  off: 'user/unfollow',
  flag: 'bIsFollowing',
  data: member => ({ iUserId: member.getId() }),
  options,
}

/** Categories of articles are followed like members. */
export const joinChannel: Toggle<Member> = {
  on: 'user/joinChannel',
  off: 'user/leaveChannel',
  flag: 'bIsFollowing',
  data: channel => ({ iChannelId: channel.getId() }),
  options,
}
