import { t } from '@/global/language/language'
import { Refusal } from '@/global/request/reply'
import { plainText } from '@/global/text/markup'
import { isEmail, isEmpty } from '@/global/text/validator'
import { User } from '@/module/user/user'
import { MemberSearch } from './member-search'

const getKey = (person: User) => String(person.getId() ?? person.getTitle())
const join = (values: unknown[]) => values.map(value => `${value},`).join('')

/** Collects whom to invite: members, and e-mail addresses of others. */
export class Invitation extends MemberSearch {
  /** In the order in which they were chosen. An address has no id. */
  chosen: User[] = []
  /** `last`: what was searched for. Whoever comes back to it must not have that done again, and invite who was removed. */
  override searchData = { sSearch: '', last: '' }

  constructor(protected readonly iGoalId?: string) {
    super()
  }

  /** The site wants a comma behind each entry, also behind the last. */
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
    this.searchData.last = sSearch
    // Keyboards put a blank after what they suggest.
    const address = sSearch.trim()
    if (!this.noItems || !isEmail(address)) return
    this.noItems = false
    this.chooseMember(User.from({ sTitle: address }))
  }

  chooseMember(person: User): void {
    if (!this.chosen.some(other => getKey(other) === getKey(person))) this.chosen.push(person)
    // In place: these are no new results, to which the screen would scroll.
    const place = this.items.findIndex(other => getKey(other) === getKey(person))
    if (place >= 0) this.items.splice(place, 1)
  }
  removeMember(person: User): void {
    this.chosen = this.chosen.filter(other => getKey(other) !== getKey(person))
  }

  /**
   * For an action that invites them: somebody must be chosen. What was typed but not searched for is searched for first:
   * an address is then chosen by itself, but members have to be chosen by hand.
   */
  async finish(): Promise<void> {
    const { searchData } = this
    const { sSearch } = searchData
    if (!isEmpty(sSearch) && sSearch !== searchData.last) {
      await this.searchMember()
      if (sSearch !== searchData.last || this.items.length || this.noItems) this.stop()
    }
    if (!this.chosen.length) throw new Refusal(t('Please invite at least one member to your goal!'))
  }
}
