import { watch } from 'vue'
import { ItemLoader } from '@/global/base/load/item-loader'
import { openModal } from '@/global/dialog/overlay'
import { toAddress } from '@/global/navigation/address'
import { findScreenAddress } from '@/global/navigation/navigation'
import { $viewer } from '@/global/session/viewer'
import { FriendActions } from '@/module/friend/friend-actions'
import { follow } from '../people/follow'
import { Profile } from './profile'

/** Updates the signed-in member's name and picture in the menu and beside what they write. */
function updateViewer(member: Profile): void {
  const sTitle = member.getTitle()
  if (sTitle) $viewer.update({ sTitle })
  const { sProfilePhotoUrl } = member
  const hasNewPicture = sProfilePhotoUrl && sProfilePhotoUrl !== $viewer.get('sProfilePhotoUrl')
  if (hasNewPicture) $viewer.update({ sProfilePhotoUrl, imgIcon: sProfilePhotoUrl })
}

/** Loads a member for any page of their profile, with the actions that these pages offer. */
export class ProfileActions extends FriendActions<Profile> {
  readonly loader: ItemLoader<Profile>

  constructor(iUserId: string) {
    const loader = new ItemLoader(Profile.from({ iUserId }), 'user/detail')
    super(loader.item)
    this.loader = loader
    const { item } = loader
    watch([() => item.sTitle, () => item.sProfilePhotoUrl], () => $viewer.is(item.getId()) && updateViewer(item))
  }

  onFollow() {
    return this.toggle(follow)
  }

  /** Opens the menu with all that one can do with this member. */
  onMenu(): Promise<void> {
    return openModal(() => import('./profile-menu.vue'), { vm: this }, 'sheet')
  }

  openAboutMe(): Promise<void> {
    return openModal(() => import('./about/about-sheet.vue'), { member: this.item }, 'sheet')
  }

  /** Opens another, small menu with which mentors edit what only their profiles have. */
  showMenu(): Promise<void> {
    const habits = toAddress('user_habit', 'add')
    return this.openSheet([
      { text: 'Edit Overview', run: () => openModal(() => import('./about/edit-overview.vue'), { member: this.item }) },
      { text: 'Edit Habits', run: () => this.goToPage(habits), show: findScreenAddress(habits) },
    ])
  }
}
