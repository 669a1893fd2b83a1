import { BaseController } from '@/global/base/base-controller'
import { type Flag, readList } from '@/global/request/values'
import { closeKeyboard } from '@/global/device/state'
import { t } from '@/global/language/language'
import { $history } from '@/global/navigation/router'
import type { Reply } from '@/global/request/reply'
import type { Sent } from '@/global/request/send'
import { User } from '@/module/user/user'

export class Candidate extends User {
  /** Follows the goal already. */
  declare member?: Flag
}

/** Finds members to be asked to a goal, and asks them. */
export abstract class MemberSearch extends BaseController {
  searchData = { sSearch: '' }
  items: Candidate[] = []
  /** The last search found nobody. */
  noItems = false
  isSearching = false
  protected isInvited = false
  protected abstract readonly iGoalId?: string

  abstract searchMember(): Promise<void>

  /** Answers whether the site has replied. */
  protected async search(data: object): Promise<boolean> {
    const options = { busy: 'isSearching', kind: 'load', failText: 'Cannot search member' } as const
    const reply = await this.send('goal/memberSearch', data, options)
    if (reply?.users === undefined) return false
    this.items = readList(reply.users).map(({ id, label, photo, member }) =>
      Candidate.from({ iUserId: id, sTitle: label, sPhotoUrl: photo, member }),
    )
    this.noItems = !this.items.length
    if (!this.closed) void closeKeyboard()
    return true
  }

  /** Then opens the goal. After a refusal the member only reads that it failed, not the site's reason. */
  protected async invite(api: string, data: Sent): Promise<void> {
    if (this.isInvited) return
    // While the goal opens, a second tap must not invite them again.
    const whenDone = () => (this.isInvited = true)
    // The goal itself doesn't show who was invited.
    const toast = ({ message }: Reply) => message || t('Your invitations have been sent.')
    const options = { failText: 'Cannot invite member', hidesReason: true, toast, whenDone } as const
    if ((await this.send(api, data, options)) && !this.closed) $history.backTo(`/app/goal/${this.iGoalId}`)
  }
}
