import { markRaw } from 'vue'
import { ListController } from '@/global/base/list/list-controller'
import { fetchPage, type ListPage } from '@/global/base/list/list-page'
import type { ListSettings } from '@/global/base/list/list-settings'
import { singlePage, type Query } from '@/global/base/list/paging'
import type { Model } from '@/global/base/item/model'
import { isSet, tryReadList } from '@/global/request/values'
import { repeat } from '@/global/visit/repeat'
import { closeKeyboard } from '@/global/device/state'
import { $modal } from '@/global/dialog/modal'
import { t } from '@/global/language/language'
import { $http2, type HttpSettings } from '@/global/request/http2'
import { ifRefused } from '@/global/request/reply'
import { isEmpty } from '@/global/text/validator'
import type { Message } from './message'

/**
 * How many pages are loaded at most to close a gap between the messages on the screen and the newest page. If the gap is
 * longer, the messages before it are removed from the screen, and load again when the member scrolls up.
 */
const MOST_PAGES = 5
/** The limit while the member is reading messages before the gap, which shouldn't disappear. */
const MOST_PAGES_WHILE_READING = 50

/** A message as the site sends it. */
type Row = Record<string, any>

interface ThreadRequest {
  api: string
  data: Query
}

/** How one kind of thread differs from another. */
interface ThreadSettings<T extends Message> {
  itemModel: new () => T
  /** The field that the site sets for the member's own messages, if these can't be told by the sender's id. */
  ownFlag?: string
  /** The request for a page: the newest messages, or with `iMaxId` those before the message with that id. */
  page: { api: string; data: Query | (() => Query) } & Pick<ListSettings<T>, 'load' | 'getRows'>
  /** The site sends only the newest page, so older messages can't be loaded. */
  isShort?: boolean
  /** The request for all messages after `iLastId`. It's sent every three seconds. */
  news?: ThreadRequest
  /** The request that adds a message. It gets the text as `sBody`, and returns the new record. */
  post?: ThreadRequest
}

/** Messages are sorted by their `place` or else by their id. Without a message it's 0, so that any message counts as later. */
const getSortKey = (message?: Message) => message?.place ?? Number(message?.getId() ?? 0)

const asksForNewest = (query: Query) => !isSet(query.iMaxId)

/**
 * A conversation. It `goesUp`: the newest message is the last one, and older ones load at the top. `ThreadList` draws it.
 *
 *     const thread = new Thread({
 *       itemModel: DiscussionMessage,
 *       ownFlag: 'canEdit',
 *       page: { api: 'goal/discussionUserFetch', data: { iLimit: 10, iId, sType, sAction: 'more' } },
 *       news: { api: 'goal/discussionGetNew', data: { iId, sType } },
 *     })
 *
 * Messages that were loaded as pages are "joined": none is missing between them. New messages are shown at once, although
 * others may be missing before them. Then the list `isBehind`, and loads the newest page again to close that gap.
 *
 * As in every list, `firstQuery` is for the first page, which here is the newest one. `listData` is the query for the next
 * page, which has older messages.
 */
export class Thread<T extends Message = Message> extends ListController<T> {
  private readonly thread: ThreadSettings<T>
  /** The site may have new messages that this list lacks, so the newest page must be loaded again. */
  protected isBehind = false

  constructor(thread: ThreadSettings<T>) {
    super({
      itemModel: thread.itemModel,
      load: (query, settings) => this.loadWithoutGap(query, settings),
      query: thread.page.data,
      paging: thread.isShort
        ? singlePage
        : { start: () => {}, next: (query, messages) => this.askForOlderPage(query, messages) },
      goesUp: true,
      compare: (a, b) => getSortKey(a) - getSortKey(b),
      // A cached page might lack what others have written meanwhile.
      cache: false,
    })
    this.thread = thread
    if (thread.news) repeat(3000, this.loadNewMessages)
    // Without `news`, new messages are only loaded if the list knows that it lacks some.
    else repeat(2000, this.catchUp)
  }

  protected override makeRecord(row: Record<string, unknown>, extra?: object): T {
    const { ownFlag } = this.thread
    const message = super.makeRecord(row, extra)
    if (ownFlag) message.isMine = isSet(row[ownFlag])
    return message
  }

  /**
   * Stays true for a deleted message even after the list was reloaded, unlike in other lists. Otherwise a late response to
   * a request from before the deletion could bring the message back.
   */
  protected override isRemoved(message: Model): boolean {
    return this.removedKeys.has(message.cacheKey())
  }

  protected isJoined(message: T): boolean {
    return this.isListed(message)
  }
  /** Returns the newest message before which none is missing. */
  protected getLastJoined(): T | undefined {
    return this.items.findLast(this.isJoined)
  }

  /** Makes the query ask for the messages before the oldest one. `messages` begin with the newest one. */
  private askForOlderPage(query: Query, messages: Model[]): void {
    // The site doesn't know the id of a row with a `place`, such as a separator.
    const oldest = (messages as T[]).findLast(item => item.getId() && item.place === undefined)
    if (oldest) query.iMaxId = oldest.getId()
  }

  private isScrolledUp(): boolean {
    const seen = this.getVisibleRows?.() ?? []
    return seen.length > 0 && !seen.includes(this.items.at(-1)!)
  }

  /**
   * Also drops messages that are older than all loaded pages, because some may be missing after them. They load again with
   * their own page.
   */
  protected override sortRows(items: T[]): T[] {
    const sorted = super.sortRows(items)
    const firstJoined = sorted.findIndex(this.isJoined)
    return sorted.slice(Math.max(firstJoined, 0))
  }

  /**
   * Loads a page. When the newest page is loaded again, this also loads the pages before it, until they reach the messages
   * that the list already has.
   */
  private async loadWithoutGap(query: Query, settings: HttpSettings): Promise<unknown> {
    const reply = await this.requestPage(query, settings)
    const mayMissRows = asksForNewest(query) && !this.isFirstLoad && !this.thread.isShort
    if (!mayMissRows) return reply
    const newestRows = tryReadList(reply)
    return newestRows ? this.addMissedRows(newestRows, query, settings) : reply
  }

  private async requestPage(query: Query, settings: HttpSettings): Promise<unknown> {
    const { api, load, getRows } = this.thread.page
    const reply = await (load?.(query, settings) ?? $http2.post(api, query, settings))
    // If `getRows` finds no list, the response itself is returned, which counts as a failure. Undefined would be an empty page.
    return getRows?.(reply ?? {}) ?? reply
  }

  /** Loads the pages between the list and the newest page. Returns their rows together with those of the newest page. */
  private async addMissedRows(newestRows: Row[], query: Query, settings: HttpSettings): Promise<Row[]> {
    const endOfList = getSortKey(this.getLastJoined())
    const mostPages = this.isScrolledUp() ? MOST_PAGES_WHILE_READING : MOST_PAGES
    let rows = newestRows
    for (let loadedPages = 1; rows[0] && loadedPages < mostPages; loadedPages++) {
      const oldest = this.makeRecord(rows[0])
      const hasGap = getSortKey(oldest) > endOfList
      if (!hasGap) break
      // If the site refuses an older page, the newer messages are shown all the same.
      const olderPage = this.requestPage({ ...query, iMaxId: oldest.getId() }, settings)
      const olderRows = tryReadList(await olderPage.catch(ifRefused(() => undefined)))
      if (!olderRows?.length) break
      rows = [...olderRows, ...rows]
    }
    return rows
  }

  protected override replaceItems(messages: T[], itemsAtRequest: T[]): void {
    // If no page is left before these messages, the older ones were deleted.
    this.mergeNewest(messages, itemsAtRequest, { keepsOlder: this.canLoadMore })
    this.updateOlderPageQuery()
  }

  /**
   * Puts messages that were loaded again in the place of those that the list has. They reach from the first one of them up to
   * the time of the request, when the list had the `itemsAtRequest`.
   */
  private mergeNewest(messages: T[], itemsAtRequest: T[], { keepsOlder }: { keepsOlder: boolean }): void {
    const newest = super.sortRows(messages)
    const start = getSortKey(newest[0])
    const end = getSortKey(newest.at(-1))
    const endOfList = getSortKey(this.getLastJoined())
    const isNewSinceRequest = (item: T) => !itemsAtRequest.includes(item)
    // All messages of the list were replaced by newer ones since the request. Others may be missing between the loaded ones
    // and them, so the loaded ones are ignored.
    const isTooLate = end < endOfList && this.items.filter(this.isJoined).every(isNewSinceRequest)
    if (isTooLate) return
    const hasGap = start > endOfList
    const isReplaced = (item: T) => {
      const key = getSortKey(item)
      // With a gap, all older messages are removed. They are loaded again when the member scrolls up.
      if (key < start) return hasGap || !keepsOlder
      if (key <= end) return true
      // The response lacks this later message. If the list had it before the request, it was deleted. Otherwise the response
      // may just be older.
      return this.isJoined(item) && !isNewSinceRequest(item)
    }
    const others = this.items.filter(item => !newest.includes(item) && !isReplaced(item))
    this.markListed(newest)
    this.items = this.sortRows([...others, ...newest])
    this.growth++
    const mayBeFirst = !newest.length
    this.isBehind = this.items.some(item => this.mayFollowGap(item) && (mayBeFirst || isNewSinceRequest(item)))
    if (!hasGap || this.thread.isShort) return
    this.updateOlderPageQuery()
    this.canLoadMore = true
    this.restartPendingLoad()
  }

  /** Has the next older page end where the list begins now. */
  private updateOlderPageQuery(): void {
    const [oldest] = this.items
    if (oldest) this.paging.next(this.listData!, this.getInLoadOrder(), oldest, undefined)
  }

  /** Whether the site may have other messages just before this one that the list lacks. */
  private mayFollowGap(message: T): boolean {
    return !message.unsent && !this.isJoined(message)
  }

  /** Loads the newest page again, because the list may lack new messages. Returns false if that has failed. */
  async reloadNewestPage(): Promise<boolean> {
    const itemsAtRequest = this.items
    const query = markRaw(this.getBaseQuery())
    const page = await fetchPage(this.settings, query, { kind: 'background' }).catch(() => undefined)
    if (!page) this.isBehind = true
    else if (this.isFirstLoad) this.setFirstPage(page)
    else this.mergeNewestPage(page, itemsAtRequest)
    return !!page
  }

  private mergeNewestPage({ rows }: ListPage, itemsAtRequest: T[]): void {
    const messages = this.createRecords(rows, this.items)
    if (messages.length) this.mergeNewest(messages, itemsAtRequest, { keepsOlder: true })
    // If the site hasn't listed the newest messages yet, the page is loaded again.
    else if (!rows.length) this.isBehind = this.items.some(this.mayFollowGap)
  }

  /** Takes this as the first page, because the list's own request for it has failed or may never get a response. */
  private setFirstPage(page: ListPage): void {
    this.cancelLoad()
    Object.assign(this, { canLoadMore: true, error: undefined, listData: { ...page.query } })
    this.addPage(page)
  }

  /** Loads the newest page again if the list is behind. Returns false if that has failed. */
  private async catchUp(): Promise<boolean> {
    if (!this.isBehind) return true
    return this.reloadNewestPage()
  }

  /** Loads all messages after the last one. Returns false if that has failed. The next call then loads the same ones. */
  async loadNewMessages(): Promise<boolean> {
    const { api, data } = this.thread.news!
    const iLastId = this.getLastJoined()?.getId()
    if (!isSet(iLastId)) return this.catchUp()
    // The `busyField` keeps the same request from being sent again while it's pending.
    const options = { method: 'get', kind: 'background', busyField: 'isLoadingNews' } as const
    const reply = await this.send(api, { iLastId, ...data }, options)
    const rows = tryReadList(reply)
    // They follow the last message without a gap.
    if (rows?.length) this.appendPageRows(rows)
    return !!reply
  }

  /** Adds new messages, although others may be missing before them. */
  addNewMessages(rows: object[]): void {
    const items = this.prepareItems(rows)
    this.isBehind ||= items.length > 0
    this.items = this.sortRows([...this.items, ...items])
    this.growth++
  }

  /** Sends a message, or shows an alert if it's empty. Returns true if the site has accepted the message. */
  async postMessage(sBody: string): Promise<boolean> {
    const { api, data } = this.thread.post!
    if (isEmpty(sBody)) {
      void $modal.alert(t('Please enter your comment'))
      return false
    }
    // `evenIfPending`, because the member may write the same text twice.
    const reply = await this.send(api, { ...data, sBody }, { evenIfPending: true, toast: false })
    if (!reply) return false
    if (!this.closed) setTimeout(closeKeyboard, 100)
    const message = this.makeRecord(reply)
    const isComplete = message.getId() && message.getBody()
    if (isComplete) this.addNewMessages([reply])
    // Loads the newest page if the response lacks the message. Without a `news` request, the list may also lack what
    // others wrote before it.
    if (!isComplete || !this.thread.news) void this.reloadNewestPage()
    return true
  }
}
