import { isSet } from '@/global/request/values'
import type { Action } from '@/global/dialog/overlay'
import type { English } from '@/global/language/language'
import { toAddress } from '@/global/navigation/address'
import { findScreen } from '@/global/navigation/navigation'
import type { ProfileActions } from './profile-actions'

/** The rows of a profile's menu: actions such as "Follow" or "Block", and links to other pages of the member. */
export function getProfileMenu(vm: ProfileActions): Action[] {
  const { item } = vm
  const id = item.getId()
  const getPageRow = (text: English, segments: string[], show = true): Action => {
    const address = toAddress(...segments, id)
    return { text, run: () => vm.goToPage(address), show: show && findScreen(address) }
  }
  const getListRow = (text: English, list: string): Action => {
    return { text, run: () => vm.goToPage(toAddress('user', id, list)) }
  }
  const isFollowed = isSet(item.bIsFollowing)
  const isBlocked = isSet(item.isBlocked)
  const lists = [getListRow('Following', 'following'), getListRow('Followers', 'followers')]

  const actions: Action[] = item.isOwner()
    ? [
        getPageRow('Edit My Profile', ['user', 'edit-info'], !item.isMentor()),
        ...lists,
        getPageRow('Edit Personal Info', ['user', 'edit-info'], item.isMentor()),
        getPageRow('Edit My Photo', ['user', 'edit-avatar']),
        getPageRow('Edit Cover Photo', ['user', 'edit-cover']),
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
    getPageRow('About', ['user_about']),
    getPageRow('Friends', ['user_friends']),
    getPageRow('Mutual Friends', ['user_mutual_friends'], !item.isOwner()),
    getPageRow('Photos', ['user_photos']),
    getPageRow('Posts', ['user', 'profile', 'article']),
  ]
}
