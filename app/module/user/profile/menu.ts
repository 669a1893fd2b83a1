import { isSet } from '@/global/request/values'
import type { Action } from '@/global/dialog/overlay'
import type { English } from '@/global/language/language'
import { toAddress } from '@/global/navigation/address'
import { findScreen } from '@/global/navigation/navigation'
import type { ProfileActions } from './profile-actions'

/** Everything that can be done about a member, and where else there is something of theirs. */
export function getMenu(vm: ProfileActions): Action[] {
  const { item } = vm
  const id = item.getId()
  const open = (text: English, segments: string[], show: unknown = true): Action => {
    const address = toAddress(...segments, id)
    return { text, run: () => vm.goToPage(address), show: isSet(show) && findScreen(address) }
  }
  const openList = (text: English, list: string): Action => {
    return { text, run: () => vm.goToPage(`${toAddress('user', id)}/${list}`) }
  }
  const isFollowed = isSet(item.bIsFollowing)
  const isBlocked = isSet(item.isBlocked)
  const lists = [openList('Following', 'following'), openList('Followers', 'followers')]

  const actions: Action[] = item.isOwner()
    ? [
        open('Edit My Profile', ['user', 'edit-info'], !item.isMentor()),
        ...lists,
        open('Edit Personal Info', ['user', 'edit-info'], item.isMentor()),
        open('Edit My Photo', ['user', 'edit-avatar']),
        open('Edit Cover Photo', ['user', 'edit-cover']),
      ]
    : [
        { text: 'Follow', run: vm.onFollow, show: !isFollowed },
        { text: 'Unfollow', run: vm.onFollow, show: isFollowed },
        { text: 'Report', run: vm.onItemReport },
        { text: 'Block', run: () => vm.perform('block'), show: !isBlocked },
        { text: 'Un-Block', run: () => vm.perform('unblock'), show: isBlocked },
        ...lists,
        ...vm.getActions(),
      ]
  return [
    ...actions,
    open('About', ['user_about'], item.canView()),
    open('Friends', ['user_friends'], item.canView()),
    open('Mutual Friends', ['user_mutual_friends'], item.canView() && !item.isOwner()),
    open('Photos', ['user_photos'], item.canView()),
    open('Posts', ['user', 'profile', 'article'], item.canView()),
  ]
}
