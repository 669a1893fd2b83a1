import { BaseController } from '@/global/base/base-controller'
import { type Flag, isSet, readList } from '@/global/request/values'
import { closeKeyboard } from '@/global/device/state'
import { t } from '@/global/language/language'
import { $history } from '@/global/navigation/router'
import type { Reply } from '@/global/request/reply'
import type { Sent } from '@/global/request/send'
import { User } from '@/module/user/user'
import { findGoalPath } from '../model/goal-path'

/** Somebody whom the search has found. */
export class Candidate extends User {
  declare member?: Flag

  /** Whether this person already follows the goal. */
  isFollower(): boolean {
    return isSet(this.member)
  }
}

/** Searches for members, and invites them to a goal. */
export abstract class MemberSearch extends BaseController {
  searchData = { sSearch: '' }
  items: Candidate[] = []
  /** The last search found nobody. */
  noItems = false
  isSearching = false
  protected hasInvited = false
  /** Missing while the goal is still being created. */
  protected abstract readonly iGoalId?: string

  abstract searchMember(): Promise<void>

  /** Returns true if the search has worked, even if it has found nobody. */
  protected async loadSearchResults(data: object): Promise<boolean> {
    const options = { busyField: 'isSearching', kind: 'load', failText: 'Cannot search member' } as const
    const reply = await this.send('goal/memberSearch', data, options)
    if (reply?.users === undefined) return false
    this.items = readList(reply.users).map(({ id, label, photo, member }) =>
      Candidate.from({ iUserId: id, sTitle: label, sPhotoUrl: photo, member }),
    )
    this.noItems = !this.items.length
    if (!this.closed) void closeKeyboard()
    return true
  }

  /** Sends the invitations, then opens the goal. If the site refuses, shows a general message instead of its reason. */
  protected async submitInvitations(api: string, data: Sent): Promise<void> {
    if (this.hasInvited) return
    // Prevents a second tap from sending the invitations again while the goal opens.
    const onSuccess = () => (this.hasInvited = true)
    // Always shows a message, because the goal's screen doesn't show who was invited.
    const toast = ({ message }: Reply) => message || t('Your invitations have been sent.')
    const options = { failText: 'Cannot invite member', hidesReason: true, toast, onSuccess } as const
    const reply = await this.send(api, data, options)
    if (reply && !this.closed) $history.backTo(findGoalPath(this.iGoalId!))
  }
}
