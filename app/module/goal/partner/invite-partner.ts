import { keepEntered } from '@/global/visit/entered'
import { isSameId, readText } from '@/global/request/values'
import { Loader } from '@/global/base/load/loader'
import { openOutside } from '@/global/device/browser'
import { $modal } from '@/global/dialog/modal'
import { t } from '@/global/language/language'
import { User } from '@/module/user/user'
import { MemberSearch } from '../invite/member-search'

/** Invites members to follow a goal as success partners. People who aren't members yet can be invited by e-mail. */
export class InvitePartner extends MemberSearch {
  /** The chosen members from all searches, in the order in which they were chosen. */
  selectedMembers: User[] = []
  /** Loads the text of the e-mail, which the site writes for this goal. */
  readonly message: Loader<unknown>

  constructor(protected override readonly iGoalId: string) {
    super()
    this.message = new Loader<unknown>(
      'goal/getInviteMessage',
      { iGoalId },
      { staysOnRefusal: true, quiet: true, unreachableText: 'Can not load data from server' },
    )
    keepEntered({
      name: 'invitation',
      // Once the invitations are sent, there is nothing left to keep.
      read: () => !this.hasInvited && [this.searchData.sSearch, this.selectedMembers],
      write: ([sSearch, members]: [string, object[]]) => {
        this.selectedMembers = members.map(member => User.from(member))
        this.searchData.sSearch = sSearch
      },
      isOnItsWay: () => this.isProcessing,
    })
  }

  /** Opens the e-mail app with an invitation. If the site's text can't be loaded, the e-mail has no text. */
  async mailTo(): Promise<void> {
    const { message } = this
    if (!message.isReady) await message.load()
    const subject = encodeURIComponent(t('Join me on Aimwell'))
    const body = encodeURIComponent(readText(message.reply))
    if (!this.closed) openOutside(`mailto:?subject=${subject}&body=${body}`)
  }

  /** Searches for members. Deselects those who have followed the goal since they were selected. */
  async searchMember(): Promise<void> {
    const { searchData, iGoalId } = this
    if (!searchData.sSearch) return
    const hasWorked = await this.loadSearchResults({ ...searchData, iGoalId })
    if (!hasWorked) return
    // They would be invited again, and their rows have no button for deselecting them any more.
    const followers = this.items.filter(found => found.isFollower())
    for (const follower of followers) this.deselectMember(follower)
  }

  isSelectedMember(member: User): boolean {
    return this.selectedMembers.some(other => isSameId(other.getId(), member.getId()))
  }

  /** Selects a member, or deselects one who is selected. */
  chooseMember(member: User): void {
    if (this.isSelectedMember(member)) this.deselectMember(member)
    else this.selectedMembers = [...this.selectedMembers, member]
  }
  private deselectMember(member: User): void {
    this.selectedMembers = this.selectedMembers.filter(other => !isSameId(other.getId(), member.getId()))
  }

  /** Invites the selected members, then opens the goal. If nobody is selected, only shows a message. */
  async sendInvite(): Promise<void> {
    if (!this.selectedMembers.length) return $modal.alert(t('Please choose at least one member for your goal!'))
    const sIds = this.selectedMembers.map(member => member.getId()).join(',')
    await this.submitInvitations('goal/memberInvitePartner', { sIds, iGoalId: this.iGoalId })
  }
}
