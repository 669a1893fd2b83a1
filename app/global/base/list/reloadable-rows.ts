import { markRaw } from 'vue'
import { AutoReload } from '@/global/request/auto-reload'
import { isOutdated } from '@/global/request/changes'
import { fetchPage } from './list-page'
import { ListRows } from './list-rows'
import type { ListSettings } from './list-settings'
import { Model } from '../item/model'
import type { Query } from './paging'

/**
 * How many rows others may have added above those in view. After that, a reload no longer looks for the rows in view, because
 * they may have been deleted.
 */
const MOST_NEW_ROWS = 50

/**
 * Reloads a list in place after the member has changed something, or when it may be old for another reason (see
 * `changes.ts`). It loads all pages from the first one to the rows in view, and then replaces the whole list. The rows below
 * load again when the member scrolls down.
 */
export abstract class ReloadableRows<T extends Model = Model> extends ListRows<T> {
  /** The query for the next page. */
  listData?: Query
  protected readonly autoReload: AutoReload
  protected getVisibleRows?: () => T[]

  constructor(settings: ListSettings<T>) {
    super(settings)
    this.autoReload = new AutoReload({
      reload: this.reloadInBackground,
      canReload: () => !this.closed && !this.isFirstLoad,
    })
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

  private async reloadInBackground(dataVersion: number): Promise<void> {
    const reloadCount = ++this.reloadCount
    const itemsAtRequest = this.items
    const query = { ...this.firstQuery! }
    let rows: T[] = []
    let pageRows: T[]
    let hasMore: boolean
    do {
      const request = fetchPage(this.settings, markRaw({ ...query }), { cache: false })
      const page = await request.catch(error => this.autoReload.markFailed(error))
      const isTooLate = reloadCount !== this.reloadCount || this.closed || isOutdated(dataVersion)
      if (!page || isTooLate) return
      pageRows = this.createRecords(page.rows, [...this.items, ...rows]).filter(row => !rows.includes(row))
      rows = this.joinPages(rows, pageRows)
      hasMore = this.updateNextQuery(query, rows, page)
      // Some servers send the same page again and again.
    } while (hasMore && pageRows.length && !this.includesRowsInView(rows))
    this.haveRowsMoved = false
    this.listData = query
    if (!this.hasLoadFailed) this.canLoadMore = hasMore
    this.replaceItems(rows, itemsAtRequest)
    this.restartPendingLoad()
    this.autoReload.markDataReplaced(dataVersion)
  }

  private includesRowsInView(rows: T[]): boolean {
    const rowsInView = (this.getVisibleRows?.() ?? []).filter(this.isListed)
    const formerLength = this.getInLoadOrder().findLastIndex(item => rowsInView.includes(item)) + 1
    return rowsInView.every(row => rows.includes(row)) || rows.length > formerLength + MOST_NEW_ROWS
  }
}
