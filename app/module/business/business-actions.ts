import { type ItemAction, ItemController } from '@/global/base/item/item-controller'
import { isSet } from '@/global/request/values'
import { toAddress } from '@/global/navigation/address'
import { openInviteWindow } from '@/module/friend/invite-friends'
import type { Business } from './business'
import type { View } from './directory/views'

const deleteClaim = {
  text: 'Delete Claim',
  api: 'vtbusinesspages/delete_claim',
  ask: 'Are you sure you want to delete this claim?',
} as const

/** The actions in a business page's menu, in lists and on the page itself. */
export class BusinessActions extends ItemController<Business> {
  override getActions(): ItemAction[] {
    const { item } = this
    const id = item.getId()
    const isFollowing = isSet(item.bIsFollowing)
    const isFavourite = isSet(item.bIsFavourite)
    return [
      this.claimAction,
      { ...deleteClaim, show: isSet(item.bIsClaiming) && item.canDeleteClaim() },
      ...this.getOwnInvitationActions(),
      { text: 'Join Business', run: this.joinBusiness, show: item.bCanJoin },
      { text: 'Leave Business', run: this.leaveBusiness, show: item.bCanLeave },
      { text: item.isLiked() ? 'Unlike Business' : 'Like Business', run: this.onItemLike, show: item.canLike() },
      {
        text: isFollowing ? 'Unfollow Business' : 'Follow Business',
        api: `vtbusinesspages/${isFollowing ? 'unfollow' : 'follow'}`,
        show: item.bCanFollow,
      },
      {
        text: isFavourite ? 'Unfavourite Business' : 'Favourite Business',
        api: `vtbusinesspages/${isFavourite ? 'unfavourite' : 'favourite'}`,
        show: item.bCanFavourite,
      },
      { text: 'Share Business', run: this.onItemShare, show: item.bCanShare },
      { text: 'Invite Friends', run: this.inviteFriends, show: item.bCanInvite },
      {
        text: 'Check-in Here',
        api: 'vtbusinesspages/checkin',
        ask: 'Are you sure you want to check in at this business?',
        show: item.bCanCheckin,
      },
      ...this.getOwnerActions(),
      { text: 'Report Business', run: this.onItemReport, show: item.bCanReport },
      {
        text: 'Message Owner',
        address: toAddress('messages', 'add', 'vtbusinesspages', id, item.getPosterId(), item.getPosterTitle()),
        show: item.bCanMessageOwner,
      },
    ]
  }

  /** The actions to accept or ignore an invitation, to request one, and to cancel that request. */
  getOwnInvitationActions(): ItemAction[] {
    const { item } = this
    return [
      {
        text: 'Accept Invite',
        api: 'vtbusinesspages/accept_invite',
        ask: 'Would you like to join this business?',
        show: item.bIsInvited,
      },
      {
        text: 'Ignore Invite',
        api: 'vtbusinesspages/ignore_invite',
        ask: 'Would you like to reject the invitation to this business?',
        next: this.allowRejoining,
        show: item.bIsInvited,
      },
      {
        text: 'Cancel Invite Request',
        api: 'vtbusinesspages/cancel_request',
        ask: 'Would you like to cancel your request for an invite to this business?',
        next: this.allowRejoining,
        show: item.bIsSentRequest,
      },
      {
        text: 'Request Invite',
        api: 'vtbusinesspages/request_invite',
        ask: 'Would you like to request membership in this Business?',
        show: item.bCanRequest,
      },
    ]
  }

  /** The short menu in one of the directory's lists, for example only "Unfollow" in the list of followed pages. */
  getRowActions(view: View): ItemAction[] {
    // Removes the row, because the page no longer belongs to the list.
    const next = this.leave
    const actions: Record<View, ItemAction[]> = {
      all: [this.claimAction],
      my: this.getOwnerActions(),
      my_claiming: [{ ...deleteClaim, toast: false, next, show: this.item.canDeleteClaim() }],
      my_favourite: [{ text: 'Unfavourite', api: 'vtbusinesspages/unfavourite', next }],
      my_following: [{ text: 'Unfollow', api: 'vtbusinesspages/unfollow', next }],
    }
    return actions[view]
  }

  private get claimAction(): ItemAction {
    return {
      text: 'Claim Business',
      api: 'vtbusinesspages/claim',
      ask: 'Are you sure you want to claim this business?',
      show: this.item.bCanClaim,
    }
  }

  private getOwnerActions(): ItemAction[] {
    const { item } = this
    const to = (...path: string[]) => toAddress('vtbusinesspages', 'edit', item.getId(), ...path)
    return [
      { text: 'Edit Information', address: to(), show: item.canEdit() },
      { text: 'Update Cover Photo', address: to('cover'), show: item.canEdit() },
      {
        text: 'Close Business',
        api: 'vtbusinesspages/close',
        ask: 'Are you sure you want to close this business?',
        show: isSet(item.bCanOpenClose) && item.hasStatus('published'),
      },
      {
        text: 'Open Business',
        api: 'vtbusinesspages/open',
        ask: 'Are you sure you want to publish this business?',
        show: isSet(item.bCanOpenClose) && item.hasStatus('closed'),
      },
      this.deletion({
        text: 'Delete Business',
        api: 'vtbusinesspages/delete',
        ask: 'Are you sure you want to delete this business?',
        show: item.canDelete(),
      }),
    ]
  }

  joinBusiness() {
    return this.changeItem({ api: 'vtbusinesspages/join', ask: 'Would you like to join this business?' })
  }
  leaveBusiness() {
    const ask = 'Are you sure you want to leave this business?'
    return this.changeItem({ api: 'vtbusinesspages/leave', ask, next: this.allowRejoining })
  }

  /** Lets the member join again, or ask to join, even if the site's response doesn't say that they can. */
  private allowRejoining(): void {
    const permission = isSet(this.item.bIsRequireApproval) ? 'bCanRequest' : 'bCanJoin'
    this.item.merge({ [permission]: true })
  }

  private inviteFriends(): Promise<void> {
    const iBusinessId = this.item.getId()
    return openInviteWindow({
      load: 'vtbusinesspages/getinvitepeople',
      query: { iBusinessId },
      api: 'vtbusinesspages/invite',
      body: ids => ({ iBusinessId, sUserIds: ids.join() }),
      toast: 'Invited member(s) successfully.',
    })
  }
}
