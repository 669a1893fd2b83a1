import { $modal } from '@/global/dialog/modal'
import { t } from '@/global/language/language'
import { plainText } from '@/global/text/markup'
import { isEmail, isEmpty } from '@/global/text/validator'
import { User } from '@/module/user/model/user'
import { MemberSearchCtrl } from './member-search'

const getKey = (person: User) => String(person.getId() ?? person.getTitle())
const join = (values: unknown[]) => values.map(value => `${value},`).join('')

/** Gathers whom to invite: members, and addresses of people who aren't any yet. */
export class InvitationCtrl extends MemberSearchCtrl {
  /** In the order in which they were chosen. An address has no id. */
  chosen: User[] = []
  /** What was last looked for. */
  private sought = ''

  constructor(protected readonly iGoalId?: string) {
    super()
  }

  /** Every entry ends with a comma. */
  get sIds(): string {
    return join(this.chosen.flatMap(person => person.getId() ?? []))
  }
  get sEmail(): string {
    return join(this.chosen.filter(person => !person.getId()).map(person => person.getTitle()))
  }

  get names(): string {
    return this.chosen.map(person => plainText(person.getTitle())).join(', ')
  }

  async searchMember(): Promise<void> {
    const { sIds: sCurrent, iGoalId } = this
    const { sSearch } = this.searchData
    if (isEmpty(sSearch) || !(await this.search({ sSearch, sCurrent, ...(iGoalId && { iGoalId }) }))) return
    this.sought = sSearch
    // Keyboards put a blank after what they suggest.
    const address = sSearch.trim()
    if (!this.noItems || !isEmail(address)) return
    this.noItems = false
    this.chooseMember(User.from({ sTitle: address }))
  }

  chooseMember(person: User): void {
    if (!this.chosen.some(other => getKey(other) === getKey(person))) this.chosen.push(person)
    this.items = this.items.filter(other => getKey(other) !== getKey(person))
  }
  removeMember(person: User): void {
    this.chosen = this.chosen.filter(other => getKey(other) !== getKey(person))
  }

  /**
   * Answers whether there is somebody to invite, and says so when there isn't. Whoever was typed and not looked for yet is
   * looked for first: an address is chosen at once, out of members somebody has to choose.
   */
  async checkChosen(): Promise<boolean> {
    const { sSearch } = this.searchData
    if (!isEmpty(sSearch) && sSearch !== this.sought) {
      await this.searchMember()
      if (sSearch !== this.sought || this.items.length || this.noItems) return false
    }
    if (!this.chosen.length) void $modal.alert(t('Please invite at least one member to your goal!'))
    return this.chosen.length > 0
  }
}
