import { type ItemAction, ItemController } from '@/global/base/item/item-controller'
import { like } from '@/global/base/item/toggle'
import { openOutside, openMailApp } from '@/global/device/browser'
import { type English, t } from '@/global/language/language'
import { toAddress } from '@/global/navigation/address'
import { SITE_MESSAGE } from '@/global/request/send'
import { getPerm } from '@/global/session/permissions'
import type { Listing } from './listing'

/** The actions in a listing's menu, in lists and on the listing's own page. */
export class ListingActions extends ItemController<Listing> {
  /** The menu in lists has only the owner's actions. That of the listing's own page (`isPage`) has all. */
  override getActions(isPage?: boolean): ItemAction[] {
    const { item } = this
    const isOwner = item.isOwner()
    const may = (action: string) => getPerm(`vtlistings_listing.${action}`)
    const to = (screen: string) => toAddress(item.getType(), item.getId(), screen)
    const isApproved = item.getApproveStatus() === 'Approved'
    const forEverybody: ItemAction[] = [
      { text: 'Email to friends', run: () => openOutside('mailto:') },
      { text: item.isLiked() ? 'Unlike' : 'Like', run: this.onItemLike },
      { text: 'Share', run: this.onItemShare, show: may('share') },
      { text: 'Report', run: this.onItemReport, show: !isOwner && may('report') },
      {
        text: item.isFollowing() ? 'Un-Follow seller' : 'Follow seller',
        run: this.onFollowSeller,
        show: !isOwner && item.bCanFollow,
      },
      { text: 'Mail to seller', run: this.onMailToSeller, show: !isOwner },
    ]
    const forOwner: ItemAction[] = [
      { text: 'Edit Listing', address: to('edit'), show: may('edit') },
      { text: 'Add Photos', address: to('add_photo'), show: may('add_photos') },
      { text: 'Add Videos', address: to('add_video'), show: may('add_videos') },
      { text: 'Transfer Owner', address: to('transfer') },
      {
        text: 'Close Listing',
        run: () => this.onOpenListing(false),
        show: isApproved && item.getListingStatus() === 'Open',
      },
      {
        text: 'Open Listing',
        run: () => this.onOpenListing(true),
        show: isApproved && item.getListingStatus() === 'Closed',
      },
      this.deletion({
        text: 'Delete Listing',
        api: 'vtlisting/delete',
        ask: 'Do you want to delete this listing?',
        // On the listing's own page, it's enough that the page closes.
        toast: isPage ? false : SITE_MESSAGE,
        show: may('delete'),
      }),
    ]
    return [...(isPage ? forEverybody : []), ...(isOwner ? forOwner : [])]
  }

  /** Unlike other likes, this one shows the site's message. */
  override onItemLike() {
    return this.toggle({ ...like, options: { toast: SITE_MESSAGE } })
  }

  /** Sets `fields` after success, because the response doesn't contain the changed listing. */
  private changeListing(api: string, fields: Partial<Listing>, doneText: English) {
    return this.changeItem({
      api,
      onSuccess: () => void Object.assign(this.item, fields),
      toast: ({ message }) => message || t(doneText),
    })
  }

  /** Follows the seller, or stops following them. */
  onFollowSeller() {
    return this.item.isFollowing()
      ? this.changeListing('vtlisting/unfollow_seller', { bIsFollowing: false }, 'Successfully unfollowed seller')
      : this.changeListing('vtlisting/follow_seller', { bIsFollowing: true }, 'Successfully followed seller')
  }

  /** Marks the listing as open or, if `isOpen` is false, as closed. */
  onOpenListing(isOpen: boolean) {
    return isOpen
      ? this.changeListing('vtlisting/open', { sStatus: 'Open' }, 'Successfully opened listing')
      : this.changeListing('vtlisting/close', { sStatus: 'Closed' }, 'Successfully closed listing')
  }

  onMailToSeller(): void {
    openMailApp(this.item.sSellerEmail)
  }
}
