import { watch } from 'vue'
import { isSameId } from '@/global/request/values'
import { ItemLoader } from '@/global/base/load/item-loader'
import { openModal } from '@/global/dialog/overlay'
import { toAddress } from '@/global/navigation/address'
import { findScreen } from '@/global/navigation/navigation'
import { $viewer } from '@/global/session/viewer'
import { FriendActions } from '@/module/friend/friend-actions'
import { follow } from '../people/follow'
import { Profile } from './profile'

/** The member may have a new picture that they have chosen elsewhere: then it's also that beside what they write. */
const showOwnPicture = (iUserId: string) => (url?: string) => {
  const { iUserId: me, sProfilePhotoUrl } = $viewer.get()
  if (url && url !== sProfilePhotoUrl && isSameId(me, iUserId)) $viewer.update({ sProfilePhotoUrl: url, imgIcon: url })
}

/** One member, on each of the screens that show them. */
export class ProfileActions extends FriendActions<Profile> {
  readonly loader: ItemLoader<Profile>

  constructor(iUserId: string) {
    const loader = new ItemLoader(Profile.from({ iUserId }), 'user/detail')
    super(loader.item)
    this.loader = loader
    watch(() => loader.item.sProfilePhotoUrl, showOwnPicture(iUserId))
  }

  onFollow() {
    return this.toggle(follow)
  }

  onMenu(): Promise<void> {
    return openModal(() => import('./profile-menu.vue'), { vm: this }, 'sheet')
  }

  openAboutMe(): Promise<void> {
    return openModal(() => import('./about/about-sheet.vue'), { member: this.item }, 'sheet')
  }

  /** What mentors can change right on their profile. */
  showMenu(): Promise<void> {
    const habits = toAddress('user_habit', 'add')
    return this.openSheet([
      { text: 'Edit Overview', run: () => openModal(() => import('./about/edit-overview.vue'), { member: this.item }) },
      { text: 'Edit Habits', run: () => this.goToPage(habits), show: findScreen(habits) },
    ])
  }
}
