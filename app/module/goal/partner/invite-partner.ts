import { BaseController } from '@/global/base/BaseController'
import { type Flag, isSameId, readList, readText } from '@/global/base/values'
import { openOutside } from '@/global/device/browser'
import { closeKeyboard } from '@/global/device/state'
import { $modal } from '@/global/dialog/modal'
import { t } from '@/global/language/language'
import { $http2 } from '@/global/request/http2'
import { isRefused } from '@/global/request/reply'
import { User } from '@/module/user/model/user'

class Candidate extends User {
  /** Can't be chosen. */
  declare member?: Flag
}

/** Finds members and asks them to follow a goal. Whoever isn't one yet gets an e-mail. */
export class GoalInvitePartnerCtrl extends BaseController {
  sSearch = ''
  items: Candidate[] = []
  /** The last search found nobody. */
  noItems = false
  /** In the order in which they were chosen, out of all searches. */
  selectedMembers: User[] = []
  /** The text of the e-mail, as the site wrote it for this goal. */
  dataMessage = ''
  isReading = false
  isSearching = false
  isInvite = false
  private readonly iGoalId: string

  constructor(iGoalId: string) {
    super()
    this.iGoalId = iGoalId
    void this.initData()
  }

  async initData(): Promise<void> {
    const message = await this.send<unknown>(
      'goal/getInviteMessage',
      { iGoalId: this.iGoalId },
      {
        method: 'get',
        busy: 'isReading',
        isLoad: true,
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
    const { sSearch, iGoalId } = this
    if (!sSearch) return
    const options = { busy: 'isSearching', isLoad: true, failText: t('Cannot search member') }
    const reply = await this.send('goal/memberSearch', { sSearch, iGoalId }, options)
    if (reply?.users === undefined) return
    this.items = readList(reply.users).map(({ id, label, photo, member }) =>
      Candidate.from({ iUserId: id, sTitle: label, sPhotoUrl: photo, member }),
    )
    this.noItems = !this.items.length
    void closeKeyboard()
  }

  isSelectedMember(member: User): boolean {
    return this.selectedMembers.some(other => isSameId(other.getId(), member.getId()))
  }

  chooseMember(member: User): void {
    const others = this.selectedMembers.filter(other => !isSameId(other.getId(), member.getId()))
    this.selectedMembers = this.isSelectedMember(member) ? others : [...others, member]
  }

  async sendInvite(): Promise<void> {
    if (!this.selectedMembers.length) return $modal.alert(t('Please choose at least one member to your goal!'))
    const api = 'goal/memberInvitePartner'
    const data = { sIds: this.selectedMembers.map(member => member.getId()).join(','), iGoalId: this.iGoalId }
    const via = async () => {
      const reply = await $http2.post(api, data)
      // Members are only told that it failed.
      return isRefused(reply) ? { error_code: 1 } : reply
    }
    const options = { busy: 'isInvite', failText: t('Cannot invite member'), via }
    if (await this.send(api, data, options)) this.goToPage(`#/app/goal/${this.iGoalId}`)
  }
}
