import { markRaw, toRaw, watch } from 'vue'
import { $modal } from '@/global/dialog/modal'
import { isOutdated, screenOutdated, loadAfterChanges } from '@/global/request/changes'
import { HttpError, Refusal } from '@/global/request/reply'
import { getErrorMessage } from '@/global/request/send'
import { fetchPage, type ListPage } from './list-page'
import type { ListSettings } from './list-settings'
import { itemOutdated } from '../item/item-events'
import { Model } from '../item/model'
import { singlePage, type Query } from './paging'
import { ReloadableRows } from './reloadable-rows'
import { onDestroyed, onAnyReturn, whileScreenOpen } from '@/global/visit/while-open'

/**
 * A list that loads its rows a page at a time. `ListView` draws it, and calls `loadMore` when its end is almost visible.
 * After the member has changed something, `ReloadableRows` reloads the visible rows in place. `ListRows` has the rows, and
 * explains their states, such as stale or done.
 *
 *     const friends = new ListController({ itemModel: Friend, apiService: 'friend/fetch', query: { iLimit: 20 } })
 */
export class ListController<T extends Model = Model> extends ReloadableRows<T> {
  isLoading = false
  /** The query for the next page. `updateNextQuery` and `addPage` modify it. */
  listData?: Query
  private searched: Query = {}
  private pendingLoad?: AbortController
  /** The member has left the screen while a page was loading. */
  private wasInterrupted = false

  constructor(settings: ListSettings<T>) {
    super(settings)
    whileScreenOpen(() => () => {
      this.wasInterrupted = this.isLoading
      this.cancelLoad()
    })
    onAnyReturn(wasOffline => {
      this.resumeLoading()
      // Now that the member comes back, rows that they have dealt with may disappear.
      const doneRows = this.items.filter(this.isDone)
      for (const row of doneRows) this.getLoaded(row)!.state = 'stale'
      return this.autoReload.reloadIfOld(wasOffline || doneRows.length > 0 || settings.cache === false)
    })
    whileScreenOpen(() => screenOutdated.add(() => void this.reloadIfOutdated()))
    onDestroyed(
      itemOutdated.add(item => {
        // Rows that the member has dealt with stay as they are, so the reload waits until the member comes back.
        if (this.find(item) && !this.items.some(this.isDone)) void this.reloadIfOutdated()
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

  /** Loads the first page as soon as `isReady` returns true, even if the list isn't visible yet. */
  loadAhead(isReady: () => boolean): void {
    watch(isReady, isReadyNow => isReadyNow && this.loadMore(), { immediate: true })
  }

  async loadMore(): Promise<void> {
    if (this.isLoading || !this.canLoadMore || this.closed) return
    this.updateNextQuery()
    let lastKeyBefore: string | undefined
    while (this.canLoadMore) {
      const page = await this.loadPage(this.listData!)
      if (!page) return
      const hasNewRows = this.addPage(page)
      if (hasNewRows) return
      // The list had all rows of this page already, for example because others were added above them. So the next page is
      // loaded, too, unless the server always sends the same one.
      const lastKey = this.makeLastRecord(page.rows)?.cacheKey()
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

  /** To be called when the pending page no longer follows the last row of the list. */
  protected restartPendingLoad(): void {
    if (!this.isLoading) return
    this.cancelLoad()
    void this.loadMore()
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
    const loadsOnlyNew = !!this.paging.canLoadOnlyNew && !this.isFirstLoad && this.items.length > 0
    const query = loadsOnlyNew ? { ...this.updateNextQuery(), sAction: 'new' } : this.makeFirstQuery()
    const page = await this.loadPage(query, { isRefresh: true })
    // Has `ListView` load more if the end of the list is visible, because the refresh may have cancelled that.
    this.growth++
    if (!page) return
    this.isLoading = false
    const visibleRows = this.getVisibleRows?.() ?? []
    const hasScrolledDown = this.items.indexOf(visibleRows[0]!) > 0
    if (loadsOnlyNew) this.mergeNewRows(page)
    // If the rows were replaced, a member who has scrolled down would lose their position.
    else if (hasScrolledDown && this.canReloadPages) this.mergeFirstPage(page)
    else return this.replaceRows(page)
    // `ListView` would also load more if the end is visible, but only after the placeholder there has disappeared. Then
    // the screen would jump.
    if (visibleRows.includes(this.items.at(-1)!)) void this.loadMore()
  }

  private mergeNewRows({ rows }: ListPage): void {
    // New rows are merged like a first page. An empty first page would mean that the whole list is empty.
    if (rows.length) this.mergePage(this.firstQuery!, rows)
    void this.reloadStaleRows()
  }

  /** Keeps the other rows, and reloads those in view after this page, like a reload in the background. */
  private mergeFirstPage(page: ListPage): void {
    this.firstQuery = page.query
    this.markAllStale()
    this.mergeReloaded(page, this.items)
    // Not awaited, because the refresh spinner would stay until all visible pages have loaded.
    void this.reloadVisiblePages(page.dataVersion)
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
  doResetQuery(): void {
    this.cancelLoad()
    this.reloadCount++
    this.startOver(this.makeFirstQuery())
    void this.loadMore()
  }

  /** Removes all rows. After that, the first page is the next one to load, with this query. */
  private startOver(query: Query): void {
    Object.assign(this, { items: [], canLoadMore: true, firstQuery: undefined, listData: query })
  }

  /** Searches the list by these fields. Without `fields`, it repeats the last search. */
  onSearch(fields: Query = this.searched): void {
    this.searched = { ...fields }
    this.doResetQuery()
  }

  /** The query without a search and without paging. */
  getBaseQuery(): Query {
    const { query } = this.settings
    return { ...(typeof query === 'function' ? query() : query) }
  }

  /** Sets `listData` to the query for what follows the last row, or for the first page if no row is left. */
  private updateNextQuery(): Query {
    this.listData ??= this.makeFirstQuery()
    const lastRow = this.getInLoadOrder().findLast(this.isListed)
    // If only the last response tells how to go on, for example with a token, `addPage` has already stored that.
    return Object.assign(this.listData, this.getNextQuery(lastRow))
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
    // A copy, because `listData` changes, but the rows of this page will keep the query with which they were loaded.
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
    if (hasResponse || isRefresh) void $modal.alert(getErrorMessage(error, 'Can not load data from server'))
    if (isRefresh) return
    this.error = error
    this.canLoadMore = !hasResponse
  }

  /** Adds the next page, and returns true if it had new rows. Their records may be taken from `reusable`. */
  protected addPage({ rows, reply, query, dataVersion }: ListPage, reusable: T[] = []): boolean {
    this.isLoading = false
    const { isFirstLoad } = this
    if (isFirstLoad) this.firstQuery = query
    const lengthBefore = this.items.length
    const lastRecord = this.makeLastRecord(rows)
    const hasLastRow = !!lastRecord && !!this.find(lastRecord)
    // The list has the last row already, so new rows of this page belong above that one. `appendPageRows` then has none to
    // add.
    if (this.paging.pageField && hasLastRow) this.mergePage(query, rows)
    this.appendPageRows(rows, query, reusable)
    if (lastRecord) this.paging.next(this.listData!, this.getInLoadOrder(), reply, lastRecord)
    // A short page isn't always the last one, but an empty one is.
    if (this.paging.isLast?.(reply) || !rows.length) this.canLoadMore = false
    if (isFirstLoad) this.autoReload.markDataReplaced(dataVersion)
    else this.autoReload.markDataAdded(dataVersion)
    // The member has changed something while this page was loading, and that may have removed a row.
    if (isOutdated(dataVersion)) this.markRowsMoved()
    this.settings.onLoadMoreEnd?.(reply)
    return this.items.length > lengthBefore
  }

  /** Adds those rows of a page that the list doesn't have yet, and moves those to the end that belong there now. */
  protected appendPageRows(rows: object[], query: Query, reusable: T[] = []): void {
    const moved = this.findRowsToMove(rows)
    this.items = this.items.filter(item => !moved.includes(item))
    const added = this.prepareItems(rows, [...reusable, ...moved])
    this.markRowsFresh(added, query)
    if (!added.length) return
    this.items = this.sortRows(this.goesUp ? [...added, ...this.items] : [...this.items, ...added])
    this.growth++
  }

  /**
   * Returns the rows of the list that must move to this page: those that have moved down on the server, such as a to-do that
   * was moved to a later day, and those that the member has created here.
   */
  private findRowsToMove(rows: object[]): T[] {
    const mayHaveMoved = (item: T) => this.isCreatedHere(item) || (!!this.paging.pageField && this.isStale(item))
    if (!this.items.some(mayHaveMoved)) return []
    const moved: T[] = []
    // The page may begin with the last rows of the list, which haven't moved. Only rows after a new one may have.
    let isAfterNewRow = false
    for (const row of rows) {
      const item = this.find(this.makeRecord(row))
      if (!item) isAfterNewRow = true
      else if (this.isCreatedHere(item) || (isAfterNewRow && mayHaveMoved(item))) moved.push(item)
    }
    return moved
  }

  private async replaceRows(page: ListPage): Promise<void> {
    const formerRows = this.items
    this.startOver({ ...page.query })
    this.error = undefined
    const hasNewRows = this.addPage(page, formerRows)
    if (!hasNewRows) await this.loadMore()
  }
}
