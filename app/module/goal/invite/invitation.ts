import { t } from '@/global/language/language'
import { Refusal } from '@/global/request/reply'
import { plainText } from '@/global/text/markup'
import { isEmail, isEmpty } from '@/global/text/validator'
import { User } from '@/module/user/user'
import { MemberSearch } from './member-search'

const getKey = (person: User) => String(person.getId() ?? person.getTitle())
/** The site expects a comma after each id or address, even after the last one. */
const toCommaList = (values: unknown[]) => values.map(value => `${value},`).join('')

/** The people who will be invited: members, and the e-mail addresses of others. */
export class Invitation extends MemberSearch {
  /** In the order in which they were chosen. People who aren't members have an e-mail address as a title, and no id. */
  chosen: User[] = []
  /**
   * `last` is the text of the last search. `ensureSomebodyChosen` doesn't search for it again, because that might choose an
   * e-mail address that the member has removed.
   */
  override searchData = { sSearch: '', last: '' }

  constructor(protected readonly iGoalId?: string) {
    super()
  }

  get sIds(): string {
    return toCommaList(this.chosen.flatMap(person => person.getId() ?? []))
  }
  get sEmail(): string {
    return toCommaList(this.chosen.filter(person => !person.getId()).map(person => person.getTitle()))
  }

  /** What is sent of the chosen people. The site expects `iMethod: 1` with every invitation. */
  toBody() {
    return { sIds: this.sIds, sEmail: this.sEmail, iMethod: 1 }
  }

  get names(): string {
    return this.chosen.map(person => plainText(person.getTitle())).join(', ')
  }

  /** Searches for people. An e-mail address that belongs to no member is chosen at once. */
  async searchMember(): Promise<void> {
    const { sSearch } = this.searchData
    if (isEmpty(sSearch)) return
    // The site leaves out the people in `sCurrent`.
    const search = (sCurrent: string) => this.loadSearchResults({ sSearch, sCurrent, iGoalId: this.iGoalId })
    let isLoaded = await search(this.sIds)
    if (isLoaded && this.noItems && this.sIds) {
      // The text may mean somebody who is chosen already. Then this search finds them, so they aren't a new address.
      this.noItems = false
      isLoaded = await search('')
      this.items = []
    }
    if (!isLoaded) return
    this.searchData.last = sSearch
    // Trimmed, because keyboards add a space after a suggested address.
    const address = sSearch.trim()
    const isNewAddress = this.noItems && isEmail(address)
    if (!isNewAddress) return
    // Hides the text that says that nobody was found.
    this.noItems = false
    this.chooseMember(User.from({ sTitle: address }))
  }

  /** Chooses a person, and removes them from the search results. */
  chooseMember(person: User): void {
    if (!this.chosen.some(other => getKey(other) === getKey(person))) this.chosen.push(person)
    // Changes the array instead of replacing it. A new array would count as new search results, to which the screen
    // scrolls.
    const place = this.items.findIndex(other => getKey(other) === getKey(person))
    if (place >= 0) this.items.splice(place, 1)
  }
  removeMember(person: User): void {
    this.chosen = this.chosen.filter(other => getKey(other) !== getKey(person))
  }

  /**
   * To be called before the invitations are sent. Throws if nobody is chosen. If the member has typed a name without
   * searching for it, this searches for it and throws, so that they see the result before anything is sent. A typed
   * e-mail address that belongs to no member is chosen at once, without an error.
   */
  async ensureSomebodyChosen(): Promise<void> {
    const { sSearch, last } = this.searchData
    const needsSearch = !isEmpty(sSearch) && sSearch !== last
    if (needsSearch) {
      await this.searchMember()
      const hasFailed = this.searchData.last !== sSearch
      const hasResultToShow = this.items.length > 0 || this.noItems
      if (hasFailed || hasResultToShow) this.cancelAction()
    }
    if (!this.chosen.length) throw new Refusal(t('Please invite at least one member to your goal!'))
  }
}
