import { watch } from 'vue'
import { ListController } from '@/global/base/list/list-controller'
import { onReturnToScreen } from '@/global/visit/while-open'
import { singlePage, type Query } from '@/global/base/list/paging'
import { tryReadList, readText } from '@/global/request/values'
import { repeat } from '@/global/visit/repeat'
import { removeAccents } from '@/global/text/accents'
import { plainText } from '@/global/text/markup'
import { onTypingPause } from '@/global/ui/form/typing-pause'
import type { ChatClient } from '../client/chat-client'
import { ChatPartner } from './partner'

const compare = <T>(a: T, b: T): number => Number(a > b) - Number(a < b)

/** Sorts partners: those with unread messages come first, then those who are online. */
export function sortPartners(partners: ChatPartner[], { kind, isUnread }: ChatClient): ChatPartner[] {
  // Each partner's values are read only once, because there can be thousands of partners.
  const rows = partners.map(partner => {
    const name = partner.getTitle()
    return {
      partner,
      isUnread: isUnread(partner.getId()),
      rank: Number(kind.getRank(partner.getStatus())),
      name: kind.ignoresCase ? name.toLowerCase() : name,
    }
  })
  rows.sort(
    (a, b) =>
      Number(b.isUnread) - Number(a.isUnread) ||
      // If a status has no rank, the difference is NaN, so the names decide.
      a.rank - b.rank ||
      compare(a.name, b.name),
  )
  return rows.map(({ partner }) => partner)
}

/** The list of possible chat partners. The site sends all of them at once. The list is loaded again every 30 seconds. */
export class ChatList extends ListController<ChatPartner> {
  /** Holds the search text, which filters the names here, and is sent to the site when the list is loaded again. */
  readonly search: Query = {}
  /** The search text, which may be a regular expression. Undefined without a search. */
  private pattern?: RegExp
  /** False while the search text isn't a valid expression, as in "(". The list then stays as it is. */
  private isPatternValid = true

  constructor(private readonly client: ChatClient) {
    const { api, data } = client.kind.list
    super({
      itemModel: ChatPartner,
      apiService: api,
      load: client.createListRequest(api),
      query: data,
      paging: singlePage,
    })
    onReturnToScreen(this.reloadQuietly)
    repeat(30_000, this.reloadQuietly)
    watch(() => [...client.unreadIds], this.sort)
    onTypingPause(() => readText(this.search.sSearch), this.updateSearchPattern)
  }

  /** Also stores the record in the client, which needs the partner's name. */
  protected override makeRecord(row: object): ChatPartner {
    const partner = super.makeRecord(row)
    this.client.partners.set(String(partner.getId()), partner)
    return partner
  }

  private sort(): void {
    this.items = this.sortRows(this.items)
  }
  protected override sortRows(partners: ChatPartner[]): ChatPartner[] {
    return sortPartners(partners, this.client)
  }

  private updateSearchPattern(text: string): void {
    try {
      this.pattern = text ? new RegExp(removeAccents(text), 'i') : undefined
      this.isPatternValid = true
    } catch {
      this.isPatternValid = false
    }
  }
  matchesSearch(partner: ChatPartner): boolean {
    return !this.pattern || this.pattern.test(removeAccents(plainText(partner.getTitle())))
  }
  override get noItems(): boolean {
    return !this.isFirstLoad && !this.items.some(this.matchesSearch)
  }

  /** Loads the list and the member's status again. A failure returns false and isn't shown: the next attempt follows soon. */
  async reloadQuietly(): Promise<boolean> {
    const { list, status } = this.client.kind
    const { sSearch } = this.search
    const request = this.client.poll(list.api, { ...list.data(), ...this.search })
    // Otherwise, `PingClient` loads the status at regular intervals.
    if (!status.isPolled) void this.client.updateStatus()
    const reply = await request
    const rows = reply && tryReadList(reply)
    if (!rows) return false
    if (!this.isPatternValid || this.closed) return true
    const found = this.createRecords(rows, this.items)
    // With a search text, the site may return only the partners that match. The list keeps the others for the next search.
    const others = sSearch ? this.items.filter(partner => !found.includes(partner)) : []
    this.items = this.sortRows([...found, ...others])
    // If the list's own first request has failed or isn't answered yet, this response takes its place.
    this.canLoadMore = false
    this.error = undefined
    this.pageSize ??= rows.length
    return true
  }
}
