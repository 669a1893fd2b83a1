import { markRaw, toRaw, watch } from 'vue'
import { $modal } from '@/global/dialog/modal'
import { getDataVersion, isOutdated, screenOutdated, readFresh } from '@/global/request/changes'
import { HttpError, Refusal } from '@/global/request/reply'
import { getErrorMessage } from '@/global/request/send'
import { fetchPage, type ListPage } from './list-page'
import type { ListSettings } from './list-settings'
import { itemOutdated } from '../item/item-events'
import { Model } from '../item/model'
import { singlePage, type Query } from './paging'
import { RenewedRows } from './renewed-rows'
import { onGone, onReturnOrResume, whileOpen } from '@/global/visit/while-open'

/**
 * A list that loads its rows a page at a time. `ListView` draws it, and asks for the next page when the end comes near.
 * After the member has changed something, `RenewedRows` reads what is in sight again in place.
 *
 *     const friends = new ListController({ itemModel: Friend, apiService: 'friend/fetch', query: { iLimit: 20 } })
 */
export class ListController<T extends Model = Model> extends RenewedRows<T> {
  isFirstLoad = true
  isLoading = false
  /** Why the last page didn't come, while the list is waiting. */
  error?: unknown
  /** What the next page is asked for with. */
  listData?: Query
  private searched: Query = {}
  private load?: AbortController

  constructor(settings: ListSettings<T>) {
    super(settings)
    let isInterrupted = false
    whileOpen(() => () => {
      isInterrupted = this.isLoading
      this.load?.abort()
      // Not everything heeds that: what comes all the same is dropped, and must not hold up the next try.
      this.isLoading = false
    })
    onReturnOrResume(isOld => {
      // The member may have left before the first page was even asked for.
      const isMissing = this.isFirstLoad && !!this.getInSight
      const retryLost = () => void (this.hasLoadFailed && this.retry())
      // What is on its way may have got lost while the phone slept.
      if (this.isLoading) watch(() => this.isLoading, retryLost, { once: true })
      else if (isInterrupted || this.hasLoadFailed || isMissing) void this.retry()
      isInterrupted = false
      // What was answered before goes now.
      const hasUnlisted = this.unlisted.size > 0
      this.unlisted.clear()
      return this.reading.renewIfOld(isOld || hasUnlisted || settings.cache === false)
    })
    whileOpen(() => screenOutdated.add(() => void this.renew()))
    // Not while answered rows stay (`keepsDone`): then it's read again when the member comes back.
    onGone(itemOutdated.add(item => void (this.find(item) && !this.unlisted.size && this.reading.renew())))
  }

  /** Loads the first page before the list is in sight, once `isReady` is true. */
  loadAhead(isReady: () => boolean): void {
    watch(isReady, isReady => isReady && void this.loadMore(), { immediate: true })
  }

  async loadMore(): Promise<void> {
    if (this.isLoading || !this.canLoadMore || this.closed) return
    let lastKey = ''
    this.goOn()
    while (this.canLoadMore) {
      const query = this.listData!
      // What didn't serve must not come again out of the cache.
      const isNew = this.hasLoadFailed || Object.keys(this.searched).length > 0
      const page = await this.ask(query, isNew ? false : this.settings.cache)
      if (!page || this.add(page)) return
      // The page has brought only rows that are here already, because others were deleted or added before them. The
      // next one may bring new ones. But if the same page comes twice, the site has only this one.
      const key = this.getLast(page.rows)?.cacheKey() ?? ''
      if (key && key === lastKey) this.canLoadMore = false
      lastKey = key
    }
  }

  /** For a page on its way that no longer fits to what is here. */
  protected restartPendingLoad(): void {
    if (!this.isLoading) return
    this.load?.abort()
    this.isLoading = false
    void this.loadMore()
  }

  /** For "Try again": loads the page that didn't come. */
  async retry(): Promise<void> {
    this.canLoadMore = true
    await this.loadMore()
  }

  /**
   * For a list that is pulled down. A conversation loads its next older page, which belongs there. Other lists load
   * only newer rows if the site can tell which these are, or else start over.
   */
  async refresh(): Promise<void> {
    if (this.goesUp && toRaw(this.paging) !== singlePage) return this.retry()
    this.load?.abort()
    const isForNew = this.paging.hasNew && !!this.firstQuery && this.items.length > 0
    if (isForNew) this.goOn()
    const query = isForNew ? { ...this.listData, sAction: 'new' } : this.makeQuery()
    this.round++
    const page = await this.ask(query, false, true)
    // This has ended another load, or the end has come into sight meanwhile.
    this.growth++
    if (!page) return
    this.isLoading = false
    const seen = this.getInSight?.() ?? []
    if (isForNew) {
      if (page.rows.length) this.mergePage(this.firstQuery!, page.rows)
    } else {
      // Whoever has scrolled on meanwhile stays there.
      if (!this.getNext() || this.items.indexOf(seen[0]!) <= 0) return this.replaceAll(page)
      this.firstQuery = page.query
      this.markAllStale()
      this.mergePage(page.query, page.rows, undefined, this.paging.isLast?.(page.reply))
    }
    // At once: if the grey row at the end went until it's looked for, the screen would jump.
    if (seen.includes(this.items.at(-1)!)) void this.loadMore()
    // The pull has ended: on a slow line, each page in sight would hold it up.
    void (isForNew ? this.reloadVisibleRows() : this.readRest(page.version))
  }

  /**
   * Shows what the member has just made here. If the site's answer lacks one of the fields that its row can't do without,
   * the list is read again in place.
   */
  addCreated(row: Record<string, any> | undefined, ...needed: string[]): void {
    if (row && needed.every(field => row[field])) this.addNew([row])
    else void this.renew()
  }

  doResetQuery(): void {
    this.load?.abort()
    Object.assign(this, { items: [], canLoadMore: true, isFirstLoad: true })
    this.isLoading = false
    this.firstQuery = undefined
    this.round++
    this.listData = this.makeQuery()
    void this.loadMore()
  }

  onSearch(fields: Query = this.searched): void {
    this.searched = { ...fields }
    this.doResetQuery()
  }

  /** What it asks for before the member searches. */
  getBaseQuery(): Query {
    const { query } = this.settings
    return { ...(typeof query === 'function' ? query() : query) }
  }

  /** The next page begins behind the last row, or is the first one if none is left. */
  private goOn(): void {
    this.listData ??= this.makeQuery()
    Object.assign(this.listData, this.getNext(this.getInLoadOrder().findLast(this.isListed)))
  }

  private makeQuery(): Query {
    const query = { ...this.getBaseQuery(), ...this.searched }
    this.paging.start(query)
    return query
  }

  /** Answers nothing if the page didn't come, or comes too late. A refresh that fails leaves the list as it was. */
  private async ask(query: Query, cache?: false, isRefresh = false): Promise<ListPage | undefined> {
    const load = (this.load = new AbortController())
    const isOver = () => load.signal.aborted || this.closed
    this.isLoading = true
    this.hasLoadFailed &&= isRefresh
    const asked = markRaw({ ...query })
    let version = 0
    const read = () => {
      version = getDataVersion()
      return fetchPage(this.settings, { ...query }, { signal: load.signal, cache })
    }
    try {
      const page = await (isRefresh ? readFresh(read) : read())
      // Loading ends only as its rows are taken: if the grey one went before they come, the screen would jump.
      if (!isOver()) return { ...page, query: asked, version }
    } catch (error) {
      if (!isOver()) {
        const hasAnswered = error instanceof Refusal || (error instanceof HttpError && error.status > 0)
        if (hasAnswered || isRefresh) void $modal.alert(getErrorMessage(error, 'Can not load data from server'))
        if (!isRefresh) Object.assign(this, { error, hasLoadFailed: true, canLoadMore: !hasAnswered })
      }
    }
    if (this.load === load) this.isLoading = false
  }

  /** Answers whether the page has brought new rows. `last` holds the rows of the list before it started over. */
  private add({ rows, reply, query, version }: ListPage, last?: T[]): boolean {
    const isFirst = this.isFirstLoad || !!last
    this.isLoading = false
    if (isFirst) this.firstQuery = query
    const { length } = this.items
    const end = this.getLast(rows)
    // Others have added more than a page: what is new on this one stands before the rows that they have pushed on to it.
    if (this.paging.hasPageNumbers && end && this.find(end)) this.mergePage(query, rows)
    const moved = this.findMoved(rows)
    this.items = this.items.filter(item => !moved.includes(item))
    const added = this.prepareItems(rows, last ?? moved)
    this.setPage(added, query)
    if (added.length) {
      this.items = this.sortRows(this.goesUp ? [...added, ...this.items] : [...this.items, ...added])
      this.growth++
    }
    if (end) this.paging.next(this.listData!, this.getInLoadOrder(), reply, end)
    // The list ends with an empty page, and not with a short one.
    if (this.paging.isLast?.(reply) || !rows.length) this.canLoadMore = false
    this.isFirstLoad = false
    if (isFirst) this.reading.markReplaced(version)
    else this.reading.markExtended(version)
    // The member has taken off something meanwhile: the page may have moved.
    if (this.paging.hasPageNumbers && isOutdated(version)) this.markAllStale()
    this.settings.onLoadMoreEnd?.(reply)
    return this.items.length > length
  }

  /** The rows that stand further up, and come behind a new one by now, such as a to-do that has got a later day. */
  private findMoved(rows: object[]): T[] {
    if (!this.paging.hasPageNumbers || !this.loose.size) return []
    const known = rows.map(row => this.find(this.makeRecord(row)))
    const start = known.indexOf(undefined)
    return start < 0 ? [] : known.slice(start).flatMap(item => (item && this.isLoose(item) ? [item] : []))
  }

  private async replaceAll(page: ListPage): Promise<void> {
    const { items } = this
    Object.assign(this, { items: [], canLoadMore: true, hasLoadFailed: false, listData: { ...page.query } })
    this.unlisted.clear()
    if (!this.add(page, items)) await this.loadMore()
  }
}
