import { markRaw, toRaw, watch } from 'vue'
import { $modal } from '@/global/dialog/modal'
import { AutoReload } from '@/global/request/auto-reload'
import { visibleDataOutdated, isOutdated, screenOutdated, loadAfterChanges } from '@/global/request/changes'
import type { HttpSettings } from '@/global/request/http2'
import { HttpError, Refusal } from '@/global/request/reply'
import { getErrorMessage } from '@/global/request/send'
import { fetchPage, type ListPage } from './list-page'
import { ListRows } from './list-rows'
import type { ListSettings } from './list-settings'
import { itemOutdated } from '../item/item-events'
import { Model } from '../item/model'
import { singlePage, type Query } from './paging'
import { isSameItem } from '@/global/request/values'
import { onDestroyed, onAnyReturn, whileScreenOpen } from '@/global/visit/while-open'

/** A reload loads at most this many pages. */
const MOST_PAGES = 5

/**
 * A list that loads its rows a page at a time. `ListView` draws it, and calls `loadMore` when its end is almost visible.
 *
 *     const friends = new ListController({ itemModel: Friend, apiService: 'friend/fetch', query: { iLimit: 20 } })
 *
 * The list is reloaded in place after the member has changed something, or when it may be old for another reason (see
 * `changes.ts`). A reload loads all pages from the first one down to the rows in view, and replaces the whole list. The rows
 * below load again when the member scrolls down. Far down in a list, that would take too long. So there, a reload only loads
 * what is new at the top, and the pages in view. The whole list is replaced when the member is back at the top.
 */
export class ListController<T extends Model = Model> extends ListRows<T> {
  isLoading = false
  protected readonly autoReload: AutoReload
  protected getVisibleRows?: () => T[]
  private isAtStart = () => false
  /** The last reload didn't get down to the rows in view. So the list still counts as outdated. */
  private isPartlyReloaded = false
  private searched: Query = {}
  private pendingLoad?: AbortController
  /** The member has left the screen while a page was loading. */
  private wasInterrupted = false

  constructor(settings: ListSettings<T>) {
    super(settings)
    this.autoReload = new AutoReload({
      reload: this.reload,
      canReload: () => !this.closed && (!this.isFirstLoad || this.hasLoadFailed),
      onRefusal: this.alertError,
    })
    whileScreenOpen(() => () => {
      this.wasInterrupted = this.isLoading
      this.cancelLoad()
    })
    onAnyReturn(wasOffline => {
      this.resumeLoading()
      // Now that the member comes back, rows that they have dealt with may disappear.
      const doneRows = this.getDoneRows()
      this.markListed(doneRows)
      return this.autoReload.reloadIfOld(wasOffline || doneRows.length > 0 || settings.cache === false)
    })
    whileScreenOpen(() => screenOutdated.add(() => void this.reloadIfOutdated()))
    whileScreenOpen(() => visibleDataOutdated.add(this.updateVisibleRows))
    onDestroyed(
      itemOutdated.add(item => {
        // Rows that the member has dealt with stay as they are, so the reload waits until the member comes back.
        if (this.find(item) && !this.getDoneRows().length) this.updateVisibleRows()
      }),
    )
  }

  private resumeLoading(): void {
    // `ListView` has drawn the list, but the member had left the screen before the first page was even requested.
    const wasNeverRequested = this.isFirstLoad && !!this.getVisibleRows
    const isPageMissing = this.wasInterrupted || wasNeverRequested || this.hasLoadFailed
    this.wasInterrupted = false
    const retryFailedLoad = () => this.hasLoadFailed && this.retry()
    // The pending request may have been lost while the phone slept. If it fails, it's repeated.
    if (this.isLoading) watch(() => this.isLoading, retryFailedLoad, { once: true })
    else if (isPageMissing) void this.retry()
  }

  /**
   * The component that draws the list passes two functions here. `getVisibleRows` returns the rows in view. `isAtStart`
   * returns true if the list is scrolled to where new rows are added, so that they push the others out of view.
   */
  setVisibleRows(getVisibleRows: () => T[], isAtStart = () => false): void {
    this.getVisibleRows = getVisibleRows
    this.isAtStart = isAtStart
  }

  /** Loads the first page as soon as `isReady` returns true, even if the list isn't visible yet. */
  loadAhead(isReady: () => boolean): void {
    watch(isReady, isReadyNow => isReadyNow && this.loadMore(), { immediate: true })
  }

  async loadMore(): Promise<void> {
    if (this.isLoading || !this.canLoadMore || this.closed) return
    this.listData ??= this.makeFirstQuery()
    let lastKeyBefore: string | undefined
    while (this.canLoadMore) {
      const query = this.listData
      const page = await this.loadPage(query)
      // A reload sets a new query, and then loads the next page by itself.
      const wasReloaded = query !== this.listData
      if (!page || wasReloaded) return
      const hasNewRows = this.addPage(page)
      if (hasNewRows) return
      // The list had all rows of this page already, for example because others were added above them. So the next page is
      // loaded, too, unless the server always sends the same one.
      const lastRow = page.rows.at(-1)
      const lastKey = lastRow && this.makeRecord(lastRow).cacheKey()
      const isSamePage = lastKey === lastKeyBefore
      if (isSamePage) this.canLoadMore = false
      lastKeyBefore = lastKey
    }
  }

  protected cancelLoad(): void {
    this.pendingLoad?.abort()
    // Some requests can't be aborted. Their responses are ignored, and the next attempt doesn't wait for them.
    this.isLoading = false
  }

  /** Reloads the list in place if the member has changed something since it was loaded. */
  reloadIfOutdated(): Promise<void> {
    return this.autoReload.reloadIfOutdated()
  }

  /** To be called after an action on a row, or in a window over the list. */
  protected updateVisibleRows(): void {
    void this.reloadIfOutdated()
  }

  /** Reloads the list in place. Returns false if that has failed. */
  protected async reload(dataVersion: number, settings: HttpSettings = { cache: false }): Promise<boolean> {
    const reloadCount = ++this.reloadCount
    const { isFirstLoad, items: itemsAtRequest } = this
    const query = this.makeFirstQuery()
    let loaded: object[] = []
    let rows: T[] = []
    let hasMore = true
    let lastReached = -1
    for (let pages = 1; pages <= MOST_PAGES; pages++) {
      const request = fetchPage(this.settings, markRaw({ ...query }), settings)
      const page = await request.catch(error => this.markReloadFailed(error, settings))
      if (!page) return false
      const isTooLate = reloadCount !== this.reloadCount || this.closed || isOutdated(dataVersion)
      if (isTooLate) return true
      if (pages === 1) this.pageSize = page.rows.length
      const lengthBefore = rows.length
      loaded = this.joinPages(loaded, page.rows)
      // Also those of the pages before, because the list may have loaded or removed some of these rows meanwhile.
      rows = this.createRecords(loaded, this.items)
      // Some servers send the same page again and again.
      hasMore = this.updateNextQuery(query, rows, page) && rows.length > lengthBefore
      const lastKnown = this.findLastKnown(rows)
      // At the start, new rows push the others out of view. So as many rows as are in view now are enough there.
      lastReached = this.isAtStart() ? rows.length - 1 : lastKnown
      if (!hasMore || lastReached >= this.findLastNeeded()) break
      // What has changed in view shows at once, although a list such as the planner also reloads the pages below.
      const isViewLoaded = lastKnown >= 0 && lastReached >= this.findLastInView()
      if (isViewLoaded) this.replaceItems(this.addRowsBelow(rows), itemsAtRequest)
    }
    this.isPartlyReloaded = hasMore && lastReached < this.findLastInView()
    if (this.isPartlyReloaded) {
      // If all loaded rows are new, others are missing between them and the rows in view. So none is added.
      if (lastReached >= 0) {
        const wasComplete = !this.canLoadMore
        Object.assign(this, { canLoadMore: true, error: undefined })
        this.replaceItems(this.addRowsBelow(rows), itemsAtRequest)
        // The last page may have been short, and have new rows by now, such as a reply. So it's loaded once more.
        if (wasComplete) this.adaptNextQuery()
      }
      // If nothing is outdated, this reload only looks for new messages in a conversation.
      if (this.autoReload.isOutdated) await this.reloadPagesInView(settings)
      return true
    }
    // The page that is loading may no longer follow the last row.
    const wasLoadingMore = this.isLoading && !isFirstLoad
    this.cancelLoad()
    Object.assign(this, { listData: query, canLoadMore: hasMore, error: undefined })
    this.replaceItems(rows, itemsAtRequest)
    if (wasLoadingMore) void this.loadMore()
    this.autoReload.markDataReplaced(dataVersion)
    return true
  }

  /** Polling goes on by itself after a failure, and shows no errors. */
  private markReloadFailed(error: unknown, { kind }: HttpSettings): void {
    if (kind === 'background' || this.closed) return
    // If the first page is being requested again, for example by a search, only that response counts.
    if (this.isFirstLoad && !this.isLoading) this.error = error
    this.autoReload.markFailed(error)
  }

  /** Loads the pages with the rows in view again, because the member may have changed one of these on another screen. */
  private async reloadPagesInView(settings: HttpSettings): Promise<void> {
    const { reloadCount } = this
    const listedRows = this.getListedRows()
    const rowsInView = this.getVisibleRows?.() ?? []
    const lastInView = this.findLastInView()
    const query = this.makeFirstQuery()
    for (let start = 0; start <= lastInView; start += this.pageSize!) {
      const pageRows = listedRows.slice(start, start + this.pageSize!)
      if (pageRows.some(row => rowsInView.includes(row))) {
        const request = fetchPage(this.settings, markRaw({ ...query }), settings)
        const page = await request.catch(error => this.markReloadFailed(error, settings))
        if (!page || this.closed || reloadCount !== this.reloadCount) return
        this.replacePart(this.getInLoadOrder(this.createRecords(page.rows, this.items)))
      }
      this.paging.next(query, listedRows.slice(0, start + this.pageSize!), pageRows.at(-1)!, {})
    }
  }

  /**
   * Puts the `rows` of a page that was loaded again in the place of the former ones, from the first to the last row that the
   * list knows. It keeps the former rows above and below these two, because they may just have moved to another page.
   */
  private replacePart(rows: T[]): void {
    const listedRows = this.getListedRows()
    const known = rows.filter(row => listedRows.includes(row))
    if (!known.length) return
    const [first, last] = [known[0]!, known.at(-1)!]
    const part = rows.slice(rows.indexOf(first), rows.indexOf(last) + 1)
    const getOthers = (start: number, end?: number) => listedRows.slice(start, end).filter(row => !part.includes(row))
    // A set, because the last row may have stood above the first one, for example a chat partner who is offline now.
    const newRows = [
      ...new Set([...getOthers(0, listedRows.indexOf(first)), ...part, ...getOthers(listedRows.indexOf(last))]),
    ]
    this.replaceItems(this.getInLoadOrder(newRows), this.items)
    if (newRows.length < listedRows.length) this.adaptNextQuery()
  }

  /** To be called when the member has scrolled back to the start. Loads what the last reload has left out. */
  finishReload(): void {
    if (this.isPartlyReloaded) void this.reloadIfOutdated()
  }

  /** Returns the index of the last row in view among the listed ones, or -1. */
  private findLastInView(): number {
    const rowsInView = this.getVisibleRows?.() ?? []
    return this.getListedRows().findLastIndex(row => rowsInView.includes(row))
  }

  /** Returns the index of the listed row down to which a reload must load: the last one in view, or far down the first one. */
  protected findLastNeeded(): number {
    const lastInView = this.findLastInView()
    const isFarDown = lastInView >= MOST_PAGES * this.pageSize!
    return isFarDown ? 0 : lastInView
  }

  /** Loads the next page even if the last request for it has failed, for example after a tap on "Try again". */
  async retry(): Promise<void> {
    this.canLoadMore = true
    await this.loadMore()
  }

  /** For pulling the list down: loads newer rows or the first page. A list that `goesUp` loads its next older page. */
  async refresh(): Promise<void> {
    const hasOlderPages = toRaw(this.paging) !== singlePage
    if (this.goesUp && hasOlderPages) return this.retry()
    this.cancelLoad()
    this.reloadCount++
    const firstRow = this.items[0]
    const loadsOnlyNew = !!this.paging.askForNew && !this.isFirstLoad && !!firstRow
    const query = loadsOnlyNew ? { ...this.listData } : this.makeFirstQuery()
    if (loadsOnlyNew) this.paging.askForNew!(query, firstRow)
    const page = await this.loadPage(query, { isRefresh: true })
    // Has `ListView` load more if the end of the list is visible, because the refresh may have cancelled that.
    this.growth++
    if (!page) return
    this.isLoading = false
    const visibleRows = this.getVisibleRows?.() ?? []
    const hasScrolledDown = this.items.indexOf(visibleRows[0]!) > 0
    // If the first page has become shorter, it's probably the only one.
    const isOnlyPage = page.rows.length < this.pageSize!
    const isPageEnough = isOnlyPage || this.findLastNeeded() < page.rows.length
    // The page must not replace the rows if the list needs more than these, or if a member who has scrolled down would lose
    // their position.
    if (!loadsOnlyNew && !hasScrolledDown && isPageEnough) return this.replaceRows(page)
    if (page.rows.length) {
      this.markListed(this.addNew(page.rows))
      // The list may need more rows than fit on a page. This isn't awaited, because the refresh spinner would stay until all
      // pages down to the visible rows have loaded.
      if (page.rows.length >= this.pageSize!) void this.autoReload.reloadIfOld(true)
    }
    // `ListView` would also load more if the end is visible, but only after the placeholder there has disappeared. Then
    // the screen would jump.
    if (visibleRows.includes(this.items.at(-1)!)) void this.loadMore()
  }

  /**
   * Adds what the member has just created. `row` is the server's response: if it lacks one of the `neededFields`, the
   * list is reloaded instead.
   */
  addCreated(row: Record<string, any> | undefined, ...neededFields: string[]): void {
    if (row && neededFields.every(field => row[field])) this.addNew([row])
    else void this.reloadIfOutdated()
  }

  /** Removes all rows, and loads the first page again. */
  async doResetQuery(): Promise<void> {
    this.cancelLoad()
    this.reloadCount++
    this.startOver(this.makeFirstQuery())
    await this.loadMore()
  }

  /** Removes all rows. After that, the first page is the next one to load, with this query. */
  private startOver(query: Query): void {
    Object.assign(this, { items: [], canLoadMore: true, pageSize: undefined, listData: query })
  }

  /** Searches the list by these fields. Without `fields`, it repeats the last search. */
  onSearch(fields: Query = this.searched): void {
    this.searched = { ...fields }
    void this.doResetQuery()
  }

  /** The query without a search and without paging. */
  getBaseQuery(): Query {
    const { query } = this.settings
    return { ...(typeof query === 'function' ? query() : query) }
  }

  private makeFirstQuery(): Query {
    const query = { ...this.getBaseQuery(), ...this.searched }
    this.paging.start(query)
    return query
  }

  /**
   * Loads a page. Returns undefined if that has failed, or if the response came too late. An alert reports errors of the
   * server, and each failed refresh. If another load gets no response, the list shows "Try again" instead.
   *
   * After success, `isLoading` stays true until the caller has added the rows. Without the placeholder, the screen would jump
   * in between.
   */
  private async loadPage(query: Query, { isRefresh = false } = {}): Promise<ListPage | undefined> {
    const load = new AbortController()
    this.pendingLoad = load
    const isTooLate = () => load.signal.aborted || this.closed
    const isSearch = Object.keys(this.searched).length > 0
    // After a failure, the cache may hold the unusable response that has caused it. Searches must find the newest rows.
    const cache = isRefresh || isSearch || this.hasLoadFailed ? false : this.settings.cache
    this.isLoading = true
    if (!isRefresh) this.error = undefined
    // A copy, because `listData` changes before the page is used.
    const pageQuery = markRaw({ ...query })
    const request = () => fetchPage(this.settings, pageQuery, { signal: load.signal, cache })
    try {
      const page = await (isRefresh ? loadAfterChanges(request) : request())
      if (!isTooLate()) return page
    } catch (error) {
      if (!isTooLate()) this.showLoadError(error, isRefresh)
    }
    // Another load may have begun meanwhile.
    if (this.pendingLoad === load) this.isLoading = false
  }

  private showLoadError(error: unknown, isRefresh: boolean): void {
    const hasResponse = error instanceof Refusal || (error instanceof HttpError && error.status > 0)
    if (hasResponse || isRefresh) this.alertError(error)
    if (isRefresh) return
    this.error = error
    this.canLoadMore = !hasResponse
    const isRefused = error instanceof Refusal
    // Further pages wait until the member scrolls.
    if (this.isFirstLoad && !isRefused) this.autoReload.markFailed(error)
  }

  private alertError(error: unknown): void {
    void $modal.alert(getErrorMessage(error, 'Can not load data from server'))
  }

  /** Adds the next page, and returns true if it had new rows. Their records may be taken from `reusable`. */
  protected addPage(page: ListPage, reusable: T[] = []): boolean {
    this.isLoading = false
    const { isFirstLoad } = this
    if (isFirstLoad) this.pageSize = page.rows.length
    const lengthBefore = this.items.length
    this.appendPageRows(page.rows, reusable)
    const hasMore = this.updateNextQuery(this.listData!, this.items, page)
    if (!hasMore) this.canLoadMore = false
    if (isFirstLoad) this.autoReload.markDataReplaced(page.dataVersion)
    else if (isOutdated(page.dataVersion)) void this.reloadAfterChange()
    return this.items.length > lengthBefore
  }

  /** To be called if the member has changed something while a page was loading. That may have removed a row above it. */
  private async reloadAfterChange(): Promise<void> {
    await this.reloadIfOutdated()
    // A row may have moved up to the page before, which the reload has left out. So that page is loaded once more.
    if (this.isPartlyReloaded) this.adaptNextQuery()
  }

  /** Adds those rows of a page that the list doesn't have yet. The others stay where they are. */
  protected appendPageRows(rows: object[], reusable: T[] = []): void {
    const isOnPage = (item: T) => rows.some(row => isSameItem(this.makeRecord(row), item))
    this.markListed(this.items.filter(item => !this.isListed(item) && isOnPage(item)))
    const added = this.prepareItems(rows, reusable)
    this.markListed(added)
    if (!added.length) return
    this.items = this.sortRows(this.joinPages(this.items, added))
    this.growth++
  }

  private async replaceRows(page: ListPage): Promise<void> {
    const formerRows = this.items
    this.startOver({ ...page.query })
    this.error = undefined
    const hasNewRows = this.addPage(page, formerRows)
    if (!hasNewRows) await this.loadMore()
  }
}
