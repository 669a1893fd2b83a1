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
    // Without a rank this isn't a number, and the names decide.
    Number(kind.getRank(a.getStatus())) - Number(kind.getRank(b.getStatus())) ||
    compare(getName(a), getName(b))
}

/** The members who can be talked to. The site sends all of them at once; they're read again every half minute. */
export class ChatList extends ListController<ChatPartner> {
  /** What the member searches for. It goes along when the list is read again, and is looked for in the names here. */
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
    watch(() => search.sSearch, this.readSearch, { immediate: true })
  }

  protected override makeRecord(row: object): ChatPartner {
    const partner = super.makeRecord(row)
    this.client.partners.set(String(partner.getId()), partner)
    return partner
  }

  private sort(): void {
    this.items = this.sortRows([...this.items])
  }

  /** A pattern that isn't complete yet, such as "(", leaves the list as it is. */
  private readSearch(text: unknown): void {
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

  /** Failures aren't shown, since it's asked again soon. Answers whether it has come. */
  async update(): Promise<boolean> {
    const { list, status } = this.client.kind
    const { sSearch } = this.search
    const asking = this.client.poll(list.api, { ...list.data(), ...this.search })
    if (!status.isAlwaysAsked) void this.client.updateStatus()
    const reply = await asking
    const rows = reply && readRows(reply)
    if (!rows || !this.isPatternValid || this.closed) return !!rows
    const { items } = this
    Object.assign(this, { items: [], canLoadMore: false, hasLoadFailed: false, isFirstLoad: false })
    const found = this.prepareItems(rows, items)
    // To a search, the site may answer only whom it finds. The member may look for somebody else next.
    const others = sSearch ? items.filter(partner => !found.includes(partner)) : []
    this.items = this.sortRows([...found, ...others])
    return true
  }
}
