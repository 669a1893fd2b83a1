import type { Controller } from '@/global/base/Controller'
import { savedLate } from '@/global/base/saved-late'
import { afresh, toggle, type Toggle } from '@/global/base/toggle'
import { t } from '@/global/language/language'
import type { Member, User } from '../model/user'

const options = { ...afresh, failText: t('Cannot load data from server') }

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

/** Whoever has left the screen by then may have opened a list that doesn't know it yet. */
export const turnFollow = <T extends User>(screen: Controller, member: T, kind: Toggle<T>) =>
  toggle(member, kind, {
    isClosed: () => screen.closed,
    keep: () => void (screen.closed && savedLate.emit()),
  })
