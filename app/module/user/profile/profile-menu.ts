import { isSet } from '@/global/request/values'
import type { Action } from '@/global/dialog/overlay'
import type { English } from '@/global/language/language'
import { toAddress } from '@/global/navigation/address'
import { findScreenAddress } from '@/global/navigation/navigation'
import type { ProfileActions } from './profile-actions'

/** The rows of a profile's menu: actions such as "Follow" or "Block", and links to other pages of the member. */
export function getProfileMenu(vm: ProfileActions): Action[] {
  const { item } = vm
  const id = item.getId()
  /** A row that opens a page. It's hidden if the package with that page is missing. */
  const getPageRow = (text: English, address: string, show = true): Action => ({
    text,
    run: () => vm.goToPage(address),
    show: show && findScreenAddress(address),
  })
  const isFollowed = isSet(item.bIsFollowing)
  const isBlocked = isSet(item.isBlocked)
  const lists = [
    getPageRow('Following', toAddress('user', id, 'following')),
    getPageRow('Followers', toAddress('user', id, 'followers')),
  ]

  const actions: Action[] = item.isOwner()
    ? [
        getPageRow('Edit My Profile', toAddress('user', 'edit-info', id), !item.isMentor()),
        ...lists,
        getPageRow('Edit Personal Info', toAddress('user', 'edit-info', id), item.isMentor()),
        getPageRow('Edit My Photo', toAddress('user', 'edit-avatar', id)),
        getPageRow('Edit Cover Photo', toAddress('user', 'edit-cover', id)),
      ]
    : [
        { text: 'Follow', run: vm.onFollow, show: !isFollowed },
        { text: 'Unfollow', run: vm.onFollow, show: isFollowed },
        { text: 'Report', run: vm.onItemReport },
        { text: 'Block', run: () => vm.changeRelation('block'), show: !isBlocked },
        { text: 'Un-Block', run: () => vm.changeRelation('unblock'), show: isBlocked },
        ...lists,
        ...vm.getActions(),
      ]
  if (!item.canView()) return actions
  return [
    ...actions,
    getPageRow('About', toAddress('user_about', id)),
    getPageRow('Friends', toAddress('user_friends', id)),
    getPageRow('Mutual Friends', toAddress('user_mutual_friends', id), !item.isOwner()),
    getPageRow('Photos', toAddress('user_photos', id)),
    getPageRow('Posts', toAddress('user', 'profile', 'article', id)),
  ]
}
