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
 * As in every list, `firstQuery` identifies the first page, which here is the newest one. `listData` is the query for the
 * next page, which has older messages.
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
      paging: thread.isShort ? singlePage : { start: () => {}, next: query => this.pointToOlderPage(query) },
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
    return !!this.getPage(message)
  }
  /** Returns the newest message before which none is missing. */
  protected getLastJoined(): T | undefined {
    return this.items.findLast(this.isJoined)
  }

  /** Makes the query ask for the messages before the oldest one of the list. */
  private pointToOlderPage(query: Query): void {
    // The site doesn't know the id of a row with a `place`, such as a separator.
    const hasKnownId = (item: T) => item.getId() && item.place === undefined
    const oldest = this.items.find(item => this.isJoined(item) && hasKnownId(item))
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

  /**
   * Replaces the messages of a page that was loaded again. Those that it should contain, but lacks, were deleted.
   * `itemsAtRequest` are the messages that the list had when the page was requested.
   */
  protected override mergeReloaded({ query, rows }: ListPage, itemsAtRequest: T[]): void {
    if (!rows.length) return this.removeDeletedMessages(query)
    // For messages that the list already has, this updates their records instead of creating new ones.
    const page = super.sortRows(this.createRecords(rows, this.items))
    // The member has just deleted all messages of this page.
    if (!page.length) return
    if (asksForNewest(query)) this.mergeNewestPage(page, query, itemsAtRequest)
    else this.mergeOlderPage(page, query)
  }

  /**
   * The site has no messages before `iMaxId`, or none at all. So those that this list still has from an earlier response
   * were deleted.
   */
  private removeDeletedMessages(query: Query): void {
    const endOfPage = asksForNewest(query) ? Infinity : Number(query.iMaxId)
    this.items = this.items.filter(item => !this.isStale(item) || getSortKey(item) >= endOfPage)
    // If the site hasn't listed the newest messages yet, the page is loaded again.
    if (asksForNewest(query)) this.isBehind = this.items.some(this.mayFollowGap)
  }

  /** An older page has all messages from its first one up to `iMaxId`. */
  private mergeOlderPage(page: T[], query: Query): void {
    const start = getSortKey(page[0])
    const end = Number(query.iMaxId)
    // The list may have dropped its older messages since the request. They load again when the member scrolls up.
    const listReachesBack = this.items.length > 0 && getSortKey(this.items[0]) < end
    if (!listReachesBack) return
    this.replaceMessages(page, query, item => getSortKey(item) >= start && getSortKey(item) < end)
  }

  /** The newest page has all messages from its first one up to the time of the request. */
  private mergeNewestPage(page: T[], query: Query, itemsAtRequest: T[]): void {
    const start = getSortKey(page[0])
    const end = getSortKey(page.at(-1))
    const endOfList = getSortKey(this.getLastJoined())
    const isNewSinceRequest = (item: T) => !itemsAtRequest.includes(item)
    // All messages of the list were replaced by newer ones since the request. Others may be missing between this page and
    // them, so the page is ignored.
    const isTooLate = end < endOfList && this.items.filter(this.isJoined).every(isNewSinceRequest)
    if (isTooLate) return
    const hasGap = start > endOfList
    this.replaceMessages(page, query, item => {
      const key = getSortKey(item)
      // With a gap, all older messages are removed. They are loaded again when the member scrolls up.
      if (key < start) return hasGap
      if (key <= end) return true
      // The response lacks this later message. If the list had it before the request, it was deleted. Otherwise the response
      // may just be older.
      return this.isJoined(item) && !isNewSinceRequest(item)
    })
    this.isBehind = this.items.some(item => this.mayFollowGap(item) && isNewSinceRequest(item))
    if (hasGap && !this.thread.isShort) this.resetNextPage()
  }

  /** Has the next older page end where the list begins now. */
  private resetNextPage(): void {
    this.pointToOlderPage(this.listData!)
    this.canLoadMore = true
    this.restartPendingLoad()
  }

  /** Whether the site may have other messages just before this one that the list lacks. */
  private mayFollowGap(message: T): boolean {
    return !message.unsent && !this.isJoined(message)
  }

  /** Puts a page in the place of all messages for which `isReplaced` returns true. */
  private replaceMessages(page: T[], query: Query, isReplaced: (item: T) => boolean): void {
    const others = this.items.filter(item => !page.includes(item) && !isReplaced(item))
    this.assignToOlderPage(others, query, page[0]!)
    this.markRowsFresh(page, query)
    this.items = this.sortRows([...others, ...page])
    this.growth++
  }

  /**
   * New messages push older ones off the newest page. The older ones now belong to the page before `oldest`, the first
   * message of the newest page. This records that, because a message is reloaded together with its page.
   */
  private assignToOlderPage(items: T[], query: Query, oldest: T): void {
    if (this.thread.isShort) return
    const olderPage = markRaw({ ...query, iMaxId: oldest.getId() })
    const isPushedOff = (item: T) => this.isSamePage(this.getPage(item), query) && getSortKey(item) < getSortKey(oldest)
    for (const item of items.filter(isPushedOff)) this.getLoaded(item)!.page = olderPage
  }

  /** Loads the newest page again, because the list may lack new messages. Returns false if that has failed. */
  async reloadNewestPage(): Promise<boolean> {
    const itemsAtRequest = this.items
    const query = markRaw(this.getBaseQuery())
    const page = await fetchPage(this.settings, query, { kind: 'background' }).catch(() => undefined)
    if (!page) this.isBehind = true
    else if (this.isFirstLoad) this.setFirstPage(page)
    else this.mergeReloaded({ ...page, query: this.firstQuery! }, itemsAtRequest)
    return !!page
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
    // They follow the last message without a gap, so they belong to the newest page, which `firstQuery` loads.
    if (rows?.length) this.appendPageRows(rows, this.firstQuery!)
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
