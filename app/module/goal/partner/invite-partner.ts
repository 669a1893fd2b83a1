import { keepEntered } from '@/global/base/entered'
import { isSameId, readText } from '@/global/base/item/values'
import { openOutside } from '@/global/device/browser'
import { $modal } from '@/global/dialog/modal'
import { t } from '@/global/language/language'
import { User } from '@/module/user/user'
import { MemberSearch } from '../invite/member-search'

/** Finds members and asks them to follow a goal. Whoever isn't one yet gets an e-mail. */
export class InvitePartner extends MemberSearch {
  /** In the order in which they were chosen, out of all searches. */
  selectedMembers: User[] = []
  /** The text of the e-mail, as the site wrote it for this goal. */
  dataMessage = ''
  isReading = false
  isInvite = false
  private readonly iGoalId: string

  constructor(iGoalId: string) {
    super()
    this.iGoalId = iGoalId
    void this.initData()
    keepEntered({
      name: 'invitation',
      read: () => !this.isInvited && [this.searchData.sSearch, this.selectedMembers],
      write: ([sSearch, members]: [string, object[]]) =>
        Object.assign(this, { searchData: { sSearch }, selectedMembers: members.map(member => User.from(member)) }),
      isOnItsWay: () => this.isInvite,
    })
  }

  async initData(): Promise<void> {
    const message = await this.send<unknown>(
      'goal/getInviteMessage',
      { iGoalId: this.iGoalId },
      {
        method: 'get',
        busy: 'isReading',
        quiet: true,
        lost: () => $modal.alert(t('Cannot search member')),
      },
    )
    this.dataMessage = readText(message)
  }

  /** Without the site's text the member writes their own. */
  async mailTo(): Promise<void> {
    if (!this.dataMessage) await this.initData()
    const [subject, body] = [t('Join me on Aimwell'), this.dataMessage].map(encodeURIComponent)
    if (!this.closed) openOutside(`mailto:?subject=${subject}&body=${body}`)
  }

  async searchMember(): Promise<void> {
    const { searchData, iGoalId } = this
    if (searchData.sSearch) await this.search({ ...searchData, iGoalId })
  }

  isSelectedMember(member: User): boolean {
    return this.selectedMembers.some(other => isSameId(other.getId(), member.getId()))
  }

  chooseMember(member: User): void {
    const others = this.selectedMembers.filter(other => !isSameId(other.getId(), member.getId()))
    this.selectedMembers = this.isSelectedMember(member) ? others : [...others, member]
  }

  async sendInvite(): Promise<void> {
    if (!this.selectedMembers.length) return $modal.alert(t('Please choose at least one member for your goal!'))
    const sIds = this.selectedMembers.map(member => member.getId()).join(',')
    await this.invite('goal/memberInvitePartner', { sIds, iGoalId: this.iGoalId }, 'isInvite')
  }
}
