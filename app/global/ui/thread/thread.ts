import { markRaw, toRaw } from 'vue'
import { ListController } from '@/global/base/list/list-controller'
import { fetchPage } from '@/global/base/list/list-page'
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

const PERIOD = 3000
/** How many pages are loaded at most to find all messages that the member has missed. */
const MOST_PAGES = 5
/**
 * The limit while the member reads older messages. It's high, because the older messages are removed from the screen if some
 * are still missing between them and the newest page.
 */
const MANY_PAGES = 50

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

const getSortKey = (message?: Message) => message?.place ?? Number(message?.getId() ?? 0)

/**
 * A conversation: the newest message stands at the bottom. `ThreadList` draws it with a `MessageRow` for each.
 *
 *     const thread = new Thread({
 *       itemModel: DiscussionMessage,
 *       ownFlag: 'canEdit',
 *       page: { api: 'goal/discussionUserFetch', data: { iLimit: 10, iId, sType, sAction: 'more' } },
 *       news: { api: 'goal/discussionGetNew', data: { iId, sType } },
 *     })
 *
 * Messages that were loaded as pages are "joined": none is missing between them. New messages are shown at once, although
 * some may be missing before them. The next page that is loaded closes this gap.
 */
export class Thread<T extends Message = Message> extends ListController<T> {
  private readonly thread: ThreadSettings<T>
  /** The site may have messages that this list lacks, so the newest page must be loaded again. */
  protected isBehind = false
  /** The newest page, if `reloadNewestPage` got it while the first request was still waiting for its response. */
  private earlyPage?: unknown
  /**
   * The messages that the list had when it requested the newest page again. If the response lacks one of them, it was deleted,
   * while others may just be newer. The key is the first row of the response.
   */
  private readonly knownMessages = markRaw(new WeakMap<object, T[]>())

  constructor(thread: ThreadSettings<T>) {
    const { data } = thread.page
    const setMaxId = (query: Query, items: Model[]) => {
      const oldest = (items as T[]).findLast(item => this.isJoined(item) && item.getId() && item.place === undefined)
      if (oldest) query.iMaxId = oldest.getId()
    }
    super({
      itemModel: thread.itemModel,
      load: (query, settings) => this.loadMessages(query, settings),
      query: data,
      paging: thread.isShort ? singlePage : { start: () => {}, next: setMaxId },
      goesUp: true,
      compare: (a, b) => getSortKey(a) - getSortKey(b) || 0,
      // A cached page might lack what others have written meanwhile.
      cache: false,
    })
    this.thread = thread
    if (thread.news) repeat(PERIOD, this.loadNewMessages)
    else repeat(2000, async () => !this.isBehind || this.reloadNewestPage())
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
    return this.removed.has(message.cacheKey())
  }

  protected isJoined(message: T): boolean {
    return !!this.getPage(message)
  }
  /** Returns the newest message before which none is missing. */
  protected getLastJoined(): T | undefined {
    return this.items.findLast(this.isJoined)
  }

  private isReadingOlder(): boolean {
    const seen = this.getVisibleRows?.() ?? []
    return seen.length > 0 && !seen.includes(this.items.at(-1)!)
  }

  /** Creates records for new rows. Takes those that were listed apart from the loaded pages out of the list, to be added again. */
  override prepareItems(rows: object[], last: T[] = []): T[] {
    const loose = this.items.filter(message => !this.isJoined(message))
    this.items = this.items.filter(this.isJoined)
    const items = super.prepareItems(rows, [...last, ...loose])
    this.items.push(...loose.filter(message => !items.includes(message)))
    return items
  }

  /** Drops messages that are older than all loaded pages. They are loaded again with their own page. */
  protected override sortRows(items: T[]): T[] {
    const all = super.sortRows(items)
    return all.slice(Math.max(all.findIndex(this.isJoined), 0))
  }

  /**
   * Loads a page. When the newest page is loaded again, this also loads the pages before it, until they reach the messages
   * that the list already has.
   */
  private async loadMessages(query: Query, settings: HttpSettings): Promise<unknown> {
    if (this.isFirstLoad && this.earlyPage) return this.earlyPage
    const { api, load, getRows } = this.thread.page
    const requestPage = async (query: Query) => {
      const reply = await (load?.(query, settings) ?? $http2.post(api, query, settings))
      return getRows?.(reply ?? {}) ?? reply
    }
    const known = this.items
    const first = await requestPage(query)
    let rows = tryReadList(first)
    if (!rows || isSet(query.iMaxId) || this.isFirstLoad) return first
    const read = (row: object) => this.makeRecord({ ...row })
    const last = getSortKey(this.getLastJoined())
    const most = this.thread.isShort ? 1 : this.isReadingOlder() ? MANY_PAGES : MOST_PAGES
    for (let pages = 1; rows[0] && pages < most && getSortKey(read(rows[0])) > last; pages++) {
      // If the site refuses an older page, the newer messages are shown all the same.
      const asking = requestPage({ ...query, iMaxId: read(rows[0]).getId() })
      const older = await asking.then(
        tryReadList,
        ifRefused(() => undefined),
      )
      if (!older?.length) break
      rows = [...older, ...rows]
    }
    if (rows[0]) this.knownMessages.set(rows[0], known)
    return rows
  }

  /**
   * Replaces the messages of a page that was loaded again. If some are still missing before the newest page, all older
   * ones are removed: they are loaded again when the member scrolls up.
   */
  protected override mergePage(query: Query, rows: object[]): void {
    const isNewest = !isSet(query.iMaxId)
    if (!rows.length) {
      // The site has no messages before `iMaxId`, or none at all. So those that this list still has from an earlier
      // response were deleted.
      const isLeft = (item: T) => !this.isStale(item) || (!isNewest && getSortKey(item) >= Number(query.iMaxId))
      this.items = this.items.filter(isLeft)
      if (isNewest) this.updateIsBehind()
    }
    const page = super.sortRows(this.createRecords(rows, this.items))
    const [oldest] = page
    if (!oldest) return
    const last = getSortKey(this.getLastJoined())
    // Ignores a late response if all of its messages are missing from the list and older than the newest one there.
    if (!(isNewest && getSortKey(page.at(-1)) >= last) && !page.some(item => this.items.includes(item))) return
    const known = this.knownMessages.get(rows[0]!) ?? []
    const hasGap = isNewest && last < getSortKey(oldest)
    const others = this.getOtherMessages(page, query, known).filter(
      item => !hasGap || getSortKey(item) > getSortKey(oldest),
    )
    if (!this.thread.isShort) this.moveToOlderPage(others, query, oldest)
    this.markRowsFresh(page, query)
    this.items = this.sortRows([...others, ...page])
    if (isNewest) this.updateIsBehind(known)
    if (hasGap && this.listData && !this.thread.isShort) {
      this.paging.next(this.listData, this.getInLoadOrder(), rows)
      this.canLoadMore = true
      this.restartPendingLoad()
    }
    this.growth++
  }

  /**
   * Returns the messages that aren't on a reloaded page, except for those that the site has deleted. A message was deleted
   * if the page would otherwise contain it. `known` are the messages that the list had when the page was requested.
   */
  private getOtherMessages(page: T[], query: Query, known: T[]): T[] {
    const [start, end] = [getSortKey(page[0]), getSortKey(page.at(-1))]
    const isDeleted = (item: T) => {
      const place = getSortKey(item)
      if (place <= end) return place >= start
      return this.isJoined(item) && (isSet(query.iMaxId) ? place < Number(query.iMaxId) : known.includes(item))
    }
    return this.items.filter(item => !page.includes(item) && !isDeleted(item))
  }

  /**
   * New messages push older ones off the newest page. This records that the older ones now belong to the page before
   * `oldest`, the first message of the newest page.
   */
  private moveToOlderPage(items: T[], query: Query, oldest: T): void {
    const olderPage = markRaw({ ...query, iMaxId: oldest.getId() })
    for (const item of items)
      if (this.getPage(item) === query && getSortKey(item) < getSortKey(oldest)) this.pages.set(toRaw(item), olderPage)
  }

  /**
   * Sets `isBehind` after the newest page has loaded. It's true if new messages arrived during that load, because others may
   * be missing before them. `known` are the messages that the list had when the load started.
   */
  private updateIsBehind(known: T[] = []): void {
    this.isBehind = this.items.some(item => !item.unsent && !this.isJoined(item) && !known.includes(item))
  }

  /** Loads the newest page again, because the list may lack new messages. Returns false if that has failed. */
  async reloadNewestPage(): Promise<boolean> {
    const page = await fetchPage(this.settings, this.getBaseQuery(), { kind: 'poll' }).catch(() => undefined)
    if (!page) this.isBehind = true
    else if (this.isFirstLoad) {
      // The first request may never get a response, so the list starts over, and uses this page as the response.
      this.earlyPage = page.reply
      this.restartPendingLoad()
      await this.retry()
      this.earlyPage = undefined
    } else this.mergePage(this.firstQuery!, page.rows)
    return !!page
  }

  /** Loads all messages after the last one. Returns false if that has failed. The next call then loads the same ones. */
  async loadNewMessages(): Promise<boolean> {
    const { api, data } = this.thread.news!
    const last = this.getLastJoined()
    const iLastId = last?.getId()
    if (!isSet(iLastId)) return !this.isBehind || this.reloadNewestPage()
    const options = { method: 'get', kind: 'poll', busyField: 'isLoadingNews' } as const
    const reply = await this.send(api, { iLastId, ...data }, options)
    const rows = tryReadList(reply)
    if (rows?.length) this.addNewMessages(rows, last)
    return !!reply
  }

  /** Adds new messages. With `previous`, the rows are all messages after that one, so none is missing between them. */
  addNewMessages(rows: object[], previous?: T): void {
    const items = this.prepareItems(rows)
    if (previous && this.firstQuery) this.markRowsFresh(items, this.firstQuery)
    else this.isBehind ||= items.length > 0
    this.items = this.sortRows([...this.items, ...items])
    this.growth++
  }

  /** Sends a message, or shows an alert if it's empty. Returns true if the site has accepted the message. */
  async post(sBody: string): Promise<boolean> {
    const { api, data } = this.thread.post!
    if (isEmpty(sBody)) {
      void $modal.alert(t('Please enter your comment'))
      return false
    }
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
