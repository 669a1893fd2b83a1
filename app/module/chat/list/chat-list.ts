import { reactive, watch } from 'vue'
import { ListController } from '@/global/base/list/list-controller'
import { onReturn } from '@/global/visit/while-open'
import { singlePage, type Query } from '@/global/base/list/paging'
import { readRows, readText } from '@/global/request/values'
import { repeat } from '@/global/visit/repeat'
import { plainText } from '@/global/text/markup'
import type { ChatClient } from '../client/chat-client'
import { ChatPartner } from './partner'

const compare = <T>(a: T, b: T): number => Number(a > b) - Number(a < b)

/** Partners with unread messages first, then those who are online, then by name. */
export const sortRule = ({ kind, isUnread }: ChatClient) => {
  const getName = (partner: ChatPartner) => (kind.ignoresCase ? partner.getTitle().toLowerCase() : partner.getTitle())
  return (a: ChatPartner, b: ChatPartner): number =>
    Number(isUnread(b.getId())) - Number(isUnread(a.getId())) ||
    // A status without a rank results in NaN, so the names decide.
    Number(kind.getRank(a.getStatus())) - Number(kind.getRank(b.getStatus())) ||
    compare(getName(a), getName(b))
}

/** The list of possible chat partners. The site sends all of them at once. They're loaded again every 30 seconds. */
export class ChatList extends ListController<ChatPartner> {
  /** The search text. The names are filtered by it here, and it's sent to the site when the list is loaded again. */
  readonly search: Query
  private pattern = /(?:)/
  private isPatternValid = true

  constructor(private readonly client: ChatClient) {
    const { api, data } = client.kind.list
    const search = reactive<Query>({})
    super({
      itemModel: ChatPartner,
      apiService: api,
      load: client.load(api),
      query: data,
      paging: singlePage,
      order: sortRule(client),
    })
    this.search = search
    onReturn(this.update)
    repeat(30_000, this.update)
    watch(() => [...client.unreadIds], this.sort)
    watch(() => search.sSearch, this.updatePattern, { immediate: true })
  }

  protected override makeRecord(row: object): ChatPartner {
    const partner = super.makeRecord(row)
    this.client.partners.set(String(partner.getId()), partner)
    return partner
  }

  private sort(): void {
    this.items = this.sortRows([...this.items])
  }

  /** The text is used as a regular expression. While that isn't valid, as in "(", the list stays as it is. */
  private updatePattern(text: unknown): void {
    try {
      this.pattern = new RegExp(readText(text), 'i')
      this.isPatternValid = true
    } catch {
      this.isPatternValid = false
    }
  }
  isFound(partner: ChatPartner): boolean {
    return this.pattern.test(plainText(partner.getTitle()))
  }
  override get noItems(): boolean {
    return !this.isFirstLoad && !this.items.some(this.isFound)
  }

  /** Loads the list again. Returns false on failure, which isn't shown, because the next try follows soon. */
  async update(): Promise<boolean> {
    const { list, status } = this.client.kind
    const { sSearch } = this.search
    const request = this.client.poll(list.api, { ...list.data(), ...this.search })
    if (!status.isAlwaysAsked) void this.client.updateStatus()
    const reply = await request
    const rows = reply && readRows(reply)
    if (!rows || !this.isPatternValid || this.closed) return !!rows
    const { items } = this
    Object.assign(this, { items: [], canLoadMore: false, error: undefined, isFirstLoad: false })
    const found = this.prepareItems(rows, items)
    // With a search text, the site may return only the partners that match. The others are kept for the next search.
    const others = sSearch ? items.filter(partner => !found.includes(partner)) : []
    this.items = this.sortRows([...found, ...others])
    return true
  }
}
