import { onScopeDispose } from 'vue'
import { Loader } from '@/global/base/Loader'
import { openModal } from '@/global/dialog/overlay'
import { useKept } from '@/global/navigation/kept'
import { toAddress } from '@/global/navigation/address'
import { findScreen } from '@/global/navigation/navigation'
import { FriendItemCtrl } from '@/module/friend/friend-item'
import { follow } from '../people/follow'
import { Profile } from './member'

/** One member, on each of the screens that show them. */
export class ProfileCtrl extends FriendItemCtrl<Profile> {
  readonly loader: Loader

  constructor(readonly iUserId: string) {
    const kept = useKept()
    const known: Profile | undefined = kept?.get('member')
    super(known ?? Profile.from({ iUserId }))
    this.loader = new Loader('user/detail', { iUserId }, { isKnown: !!known, take: reply => this.item.merge(reply) })
    onScopeDispose(() => kept?.set('member', this.loader.isReady ? this.item : undefined), true)
  }

  onFollow() {
    return this.toggle(follow)
  }

  onMenu(): Promise<void> {
    return openModal(() => import('./profile-menu.vue'), { vm: this }, 'sheet')
  }

  openAboutMe(): Promise<void> {
    return openModal(() => import('./about-sheet.vue'), { member: this.item }, 'sheet')
  }

  /** What mentors change on the spot. */
  showMenu(): Promise<void> {
    const habits = toAddress('user_habit', 'add')
    return this.openSheet([
      { text: 'Edit Overview', run: () => openModal(() => import('./edit-overview.vue'), { member: this.item }) },
      { text: 'Edit Habits', run: () => this.goToPage(habits), show: findScreen(habits) },
    ])
  }
}
