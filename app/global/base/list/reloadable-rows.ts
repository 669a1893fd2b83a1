import { markRaw, nextTick, toRaw } from 'vue'
import { AutoReload } from '@/global/request/auto-reload'
import { changeFailed, getDataVersion, isOutdated } from '@/global/request/changes'
import { onDestroyed } from '@/global/visit/while-open'
import { fetchPage, type ListPage } from './list-page'
import { ListRows } from './list-rows'
import type { ListSettings } from './list-settings'
import { Model } from '../item/model'
import type { Query } from './paging'

/** At most this many pages are reloaded at a time to update the visible rows. */
const MOST_PAGES = 5

/**
 * Reloads a list in place after the member has changed something, or when it may be old for another reason (see
 * `changes.ts`). It loads the first page, and then the pages of visible rows that are still stale, as explained at
 * `ListRows`. The other rows follow when the member scrolls to them. If the member changes something else meanwhile, the
 * `dataVersion` with which the reload began is outdated, and it begins again.
 */
export abstract class ReloadableRows<T extends Model = Model> extends ListRows<T> {
  protected readonly autoReload: AutoReload
  /** The `reloadCount` for which `reloadStaleRows` is running, if it is, so that it doesn't run twice at a time. */
  private runningReload?: number
  protected getVisibleRows?: () => T[]

  constructor(settings: ListSettings<T>) {
    super(settings)
    this.autoReload = new AutoReload({
      reload: this.reloadInBackground,
      canReload: () => !this.closed && !this.isFirstLoad,
    })
    onDestroyed(changeFailed.add(this.markNewRowStale))
  }

  /** If a page is loading, cancels it and loads the one that now follows the last row. */
  protected abstract restartPendingLoad(): void

  /** The component that draws the list passes a function here that returns the rows in view. */
  setVisibleRows(getVisibleRows: () => T[]): void {
    this.getVisibleRows = getVisibleRows
  }

  /** Reloads the list in place if the member has changed something since it was loaded. */
  reloadIfOutdated(): Promise<void> {
    return this.autoReload.reloadIfOutdated()
  }

  /**
   * A reload never removes a row that the member has just created. But if a change of it has failed, somebody else may have
   * deleted it. So from then on, it counts as a stale row from the page of the row above.
   */
  private markNewRowStale(record: object): void {
    const { firstQuery } = this
    // The change may have failed on another screen, which has a record of its own for the same item.
    const row = record instanceof Model ? this.find(record) : undefined
    const isNewRow = !!row && this.isCreatedHere(row)
    if (!isNewRow || !firstQuery) return
    const page = this.getPage(this.getRowAbove(row)) ?? firstQuery
    this.loadedRows.set(toRaw(row), { page, state: 'stale' })
  }

  private async reloadInBackground(dataVersion: number): Promise<void> {
    this.reloadCount++
    this.markAllStale()
    if (await this.tryReloadPage(this.firstQuery!, dataVersion)) await this.reloadVisiblePages(dataVersion)
  }

  /** The second step of a reload, after the first page was loaded: reloads the pages of the visible rows. */
  protected async reloadVisiblePages(dataVersion: number): Promise<void> {
    await this.reloadStaleRows(dataVersion)
    // The member has left meanwhile, so some of the visible rows may still be old. They're reloaded when the member comes back.
    if (this.closed) return
    this.autoReload.markDataReplaced(dataVersion)
    // Even if the list had ended, a new row may follow the last one by now, such as the member's own answer.
    if (this.canLoadMore || !this.items.length || !this.canReloadPages) return
    this.canLoadMore = true
    this.growth++
  }

  /** Reloads the pages of visible rows that are stale. To be called when the member has stopped scrolling. */
  async reloadStaleRows(dataVersion = getDataVersion()): Promise<void> {
    const { reloadCount } = this
    if (this.runningReload === reloadCount) return
    this.runningReload = reloadCount
    for (let pages = 0; pages < MOST_PAGES; pages++) {
      // The whole list is being reloaded again, which also calls this method anew.
      if (this.reloadCount !== reloadCount) break
      // Rows that were just loaded must be drawn first, or else `getVisibleRows` lacks them.
      await nextTick()
      const visibleRows = this.getVisibleRows?.() ?? []
      this.removeRowsAfterGap(visibleRows)
      const staleRow = visibleRows.find(this.isStale)
      if (!staleRow) break
      const hasWorked = await this.reloadPageOf(staleRow, dataVersion)
      if (!hasWorked) break
    }
    if (this.runningReload === reloadCount) this.runningReload = undefined
  }

  /**
   * If rows are missing somewhere below the visible ones, removes all rows after that gap. They load again, together with
   * the missing ones, when the member scrolls down. Otherwise a quick flick could lead past the gap.
   */
  private removeRowsAfterGap(visibleRows: T[]): void {
    const lastVisible = this.items.findLastIndex(item => visibleRows.includes(item))
    const gap = this.items.findIndex((item, i) => i > lastVisible && this.getLoaded(item)?.state === 'afterGap')
    if (gap < 0 || !visibleRows.length || !this.canReloadPages) return
    this.items = this.items.slice(0, gap)
    this.canLoadMore = true
    this.restartPendingLoad()
    this.growth++
  }

  /** Reloads the page of a stale row. If the row has moved to another page, it stays stale. Returns false after a failure. */
  private reloadPageOf(staleRow: T, dataVersion: number): Promise<boolean> {
    const page = this.getPage(staleRow)!
    // The page begins with the first of its rows, which may be above the visible ones.
    const isStaleOnPage = (item: T) => this.isStale(item) && this.isSamePage(this.getPage(item), page)
    const firstRow = this.items.find(isStaleOnPage)!
    const rowAbove = this.getRowAbove(firstRow)
    if (!this.paging.pageField) return this.reloadRowsAfter(rowAbove, firstRow, dataVersion)
    // If the page before has just been reloaded, this one begins after its last row. Otherwise the response tells where.
    const isOnPageBefore = this.isSamePage(this.getPage(rowAbove), this.getNeighbourPage(page, -1))
    const isStartKnown = isOnPageBefore && !this.isStale(rowAbove!)
    return this.tryReloadPage(page, dataVersion, isStartKnown ? rowAbove : undefined)
  }

  /** Reloads `firstRow` and those after it, in a list without page numbers. */
  private async reloadRowsAfter(rowAbove: T | undefined, firstRow: T, dataVersion: number): Promise<boolean> {
    const query = this.getNextQuery(rowAbove) ?? this.getPage(firstRow)!
    if (!(await this.tryReloadPage(query, dataVersion, rowAbove))) return false
    // The response may not tell whether the row still exists, for example because the row above was deleted on the server.
    // Another response wouldn't either. So the row no longer counts as stale, or each scroll would load the same page again.
    const isStillUnknown = this.isStale(firstRow) && this.getRowAbove(firstRow) === rowAbove
    if (isStillUnknown) this.getLoaded(firstRow)!.state = 'fresh'
    return true
  }

  /** Returns the nearest row above, except for rows that only the app shows. */
  private getRowAbove(row: T): T | undefined {
    return this.items.slice(0, this.items.indexOf(row)).findLast(this.isListed)
  }

  /** Loads a page and merges it into the list. Returns false if it failed, or came too late. */
  private async tryReloadPage(query: Query, dataVersion: number, rowAbove?: T): Promise<boolean> {
    const { reloadCount, items } = this
    const page = await fetchPage(this.settings, query, { cache: false }).catch(error =>
      this.autoReload.markFailed(error),
    )
    const isTooLate = reloadCount !== this.reloadCount || this.closed || isOutdated(dataVersion)
    if (!page || isTooLate) return false
    this.mergeReloaded(page, items, rowAbove)
    return true
  }

  /** Merges a page that was loaded again. Conversations override this, and need the rows that the list had at the request. */
  protected mergeReloaded({ query, rows, reply }: ListPage, _itemsAtRequest: T[], rowAbove?: T): void {
    this.mergePage(query, rows, rowAbove, this.paging.isLast?.(reply))
  }

  /** Whether any page can be loaded again. False if only the last response tells how to go on, for example with a token. */
  protected get canReloadPages(): boolean {
    const { isByRow, pageField } = this.paging
    return !this.isFirstLoad && (!!isByRow || !!pageField)
  }

  /** Returns the query for the rows after a given one, or for the first page. Undefined without `canReloadPages`. */
  protected getNextQuery(rowAbove?: T): Query | undefined {
    if (!this.canReloadPages) return
    if (!rowAbove) return this.firstQuery
    const page = this.getPage(rowAbove)!
    if (this.paging.pageField) {
      // A stale row may have moved up to the page before, and the rows after it to this page. So this one is loaded again.
      return this.isStale(rowAbove) ? page : this.getNeighbourPage(page, 1)
    }
    const query = markRaw({ ...page })
    this.paging.next(query, this.items, undefined, rowAbove)
    return query
  }
}
