import { markRaw, toRaw } from 'vue'
import { changeDone } from '@/global/request/changes'
import { BaseController } from '../base-controller'
import { itemDeleted, keepItemsInSync } from '../item/item-events'
import { Model } from '../item/model'
import { renewRecord } from '@/global/request/records'
import { isSameId, isSameItem } from '@/global/request/values'
import { onDestroyed } from '@/global/visit/while-open'
import type { ListSettings } from './list-settings'
import { byPage, type Paging, type Query } from './paging'

/** What a list knows about a row that it has loaded. */
interface LoadedRow {
  /** The query of the page on which the server has listed the row. */
  page: Query
  /**
   * - `fresh`: The row stands where the server has listed it.
   * - `stale`: The server may have moved or deleted the row since. It's reloaded once it's visible.
   * - `afterGap`: The row is stale, and others may be missing just above it, because more were added than fit on a page.
   * - `done`: With `keepsDone`: the member has dealt with the row, for example accepted a friend request. It stays on the
   *   screen, although the server may no longer list it.
   */
  state: 'fresh' | 'stale' | 'afterGap' | 'done'
}

/**
 * The rows of a list, and how a loaded page is merged into them. `ListController` loads the pages, and `ReloadableRows`
 * reloads them after a change.
 *
 * Whenever the list on the server may have changed, all rows become stale, and the pages in view are loaded again. If such
 * a page lacks a row that it had before, the row isn't necessarily deleted: when somebody adds a post, the last row of
 * page 1 moves to page 2. What has happened follows from the rows that the page still has. For example, if page 2 had the
 * rows D E F, and now has
 * - D F G, then E was deleted, because it stood between two rows of the page.
 * - E F G, then D has moved up to page 1, because it stood above them.
 * - C D E, then F has moved down to page 3, because it stood below them.
 */
export class ListRows<T extends Model = Model> extends BaseController {
  /** In the order in which they stand on the screen. */
  items: T[] = []
  /** False after the last page, and after the server has refused to send one. */
  canLoadMore = true
  /**
   * Why the last page failed to load. The page is requested again when the member taps "Try again" or comes back, and also
   * when they scroll, unless the server has refused it.
   */
  error?: unknown
  /**
   * Incremented when rows were added or more can be loaded. `ListView` then checks whether the end of the list is visible.
   */
  growth = 0
  /** The newest row is at the bottom, as in a conversation. */
  readonly goesUp: boolean

  readonly settings: ListSettings<T>
  protected readonly paging: Paging
  protected readonly loadedRows = markRaw(new WeakMap<object, LoadedRow>())
  /** The query of the first page, once that has loaded. */
  protected firstQuery?: Query
  /** Incremented each time that the list is reloaded, so that late responses to older requests are ignored. */
  protected reloadCount = 0
  /**
   * The keys of all rows that were removed, with the `reloadCount` at that time. Until the next reload, a late response may
   * still contain the row, so it's left out.
   */
  protected readonly removedKeys = new Map<string, number>()

  constructor(settings: ListSettings<T>) {
    super()
    this.settings = settings
    this.paging = settings.paging ?? byPage
    this.goesUp = !!settings.goesUp
    onDestroyed(itemDeleted.add(this.removeDeleted))
    if (settings.keepsDone) onDestroyed(changeDone.add(this.keepDoneRow))
    keepItemsInSync(() => this.items)
  }

  /** True until the first page has loaded. */
  get isFirstLoad(): boolean {
    return !this.firstQuery
  }

  get hasLoadFailed(): boolean {
    return !!this.error
  }

  /** True if the list has loaded and is empty. */
  get noItems(): boolean {
    return !this.items.length && !this.canLoadMore && !this.hasLoadFailed
  }

  /** Like `createRecords`, but only for the rows that the list doesn't have yet. */
  prepareItems(rows: object[], reusable: T[] = []): T[] {
    const known = new Set(toRaw(this.items).map(item => toRaw(item).cacheKey()))
    return this.createRecords(rows, reusable).filter(item => item.getId() === undefined || !known.has(item.cacheKey()))
  }

  /**
   * Creates a record for each row, without duplicates and removed rows. If `reusable` has a record of the same item, that is
   * updated and used.
   */
  protected createRecords(rows: object[], reusable: T[]): T[] {
    const reusableByKey = new Map(reusable.map(item => [item.cacheKey(), item]))
    const extraFields = this.settings.getItemExtraData?.()
    const addedKeys = new Set<string>()
    return rows.flatMap(row => {
      const record = this.makeRecord(row, extraFields)
      if (record.getId() === undefined) return record
      const key = record.cacheKey()
      if (addedKeys.has(key) || this.isRemoved(record)) return []
      addedKeys.add(key)
      return renewRecord(reusableByKey.get(key), record)
    })
  }

  /**
   * Merges the `rows` of a page into the list, as explained at `ListRows`. `page` is its query. `rowAbove` is the row after
   * which it begins, if that's known. `isEnd` says that no row follows it on the server, as after an empty page.
   */
  protected mergePage(page: Query, rows: object[], rowAbove?: T, isEnd = !rows.length): void {
    const { items } = this
    const pageRows = this.createRecords(rows, items)
    const knownRows = pageRows.filter(this.isListed)
    const start = this.findPageStart(page, rowAbove, knownRows[0])
    // The list has no row of this page. They have moved up from below its end, because others were deleted, and load when the
    // member scrolls there. The rows that this page had before have moved up to the page before it.
    if (start < 0) return this.assignToNeighbourPage(items, page, -1)
    // A page that has only new rows is inserted at `start`, and replaces none.
    const end = isEnd ? items.length : Math.max(items.indexOf(knownRows.at(-1)!) + 1, start)

    // Rows without an id can't be recognised. So all that this page had before are replaced.
    const isReplaced = (item: T) => item.getId() === undefined && this.getPage(item) === page
    const isOther = (item: T) => !pageRows.includes(item) && !isReplaced(item)
    const above = items.slice(0, start).filter(isOther)
    const between = items.slice(start, end).filter(isOther)
    const below = items.slice(end).filter(isOther)

    this.assignToNeighbourPage(above, page, -1)
    this.assignToNeighbourPage(below, page, 1)
    // If the page ends with a new row, more new ones may follow before the rows `below`.
    if (pageRows.at(-1) !== knownRows.at(-1)) this.markGapAbove(below)
    this.markRowsFresh(pageRows, page)
    this.items = [...above, ...pageRows, ...below]
    // The page lacks the rows `between`. The stale ones were deleted. The others stay, because the member has just created
    // them or dealt with them.
    for (const item of between) if (!this.isStale(item)) this.reinsert(item, items)
    this.items = this.sortRows(this.items)
    this.growth++
  }

  /** Returns the index at which a page begins, or -1 if the list has none of its rows. */
  private findPageStart(page: Query, rowAbove?: T, firstKnown?: T): number {
    if (this.isSamePage(page, this.firstQuery)) return 0
    return rowAbove ? this.items.indexOf(rowAbove) + 1 : this.items.indexOf(firstKnown!)
  }

  /** Records that the stale rows of a page are now on the page before it (-1) or after it (1). */
  private assignToNeighbourPage(items: T[], page: Query, step: 1 | -1): void {
    // Without page numbers, a row is found by the row above it.
    if (!this.paging.pageField) return
    const neighbour = this.getNeighbourPage(page, step)
    for (const item of items) {
      if (this.isStale(item) && this.isSamePage(this.getPage(item), page)) this.getLoaded(item)!.page = neighbour
    }
  }

  private markGapAbove(rows: T[]): void {
    const firstListed = this.getLoaded(rows.find(this.isListed))
    if (firstListed) firstListed.state = 'afterGap'
  }

  /** Inserts a row again where it stood before. `formerItems` are the rows that the list had then. */
  private reinsert(item: T, formerItems: T[]): void {
    const isHere = (row: T) => this.items.includes(row)
    const formerIndex = formerItems.indexOf(item)
    const rowAbove = formerItems.slice(0, formerIndex).findLast(isHere)
    const rowBelow = formerItems.slice(formerIndex).find(isHere)
    if (rowAbove) this.items.splice(this.items.indexOf(rowAbove) + 1, 0, item)
    else if (rowBelow) this.items.splice(this.items.indexOf(rowBelow), 0, item)
    else this.items.unshift(item)
  }

  /** Records that these rows have just been loaded with the page of this query. */
  protected markRowsFresh(items: T[], query: Query): void {
    for (const item of items) this.loadedRows.set(toRaw(item), { page: query, state: 'fresh' })
  }

  /** Returns undefined for a row that the member has created here, until a loaded page contains it. */
  protected getLoaded(item?: T): LoadedRow | undefined {
    return item && this.loadedRows.get(toRaw(item))
  }

  protected getPage(item?: T): Query | undefined {
    return this.getLoaded(item)?.page
  }

  protected isSamePage(a?: Query, b?: Query): boolean {
    const { pageField } = this.paging
    return pageField ? a?.[pageField] === b?.[pageField] : a === b
  }

  /** Returns the page before (-1) or after (1) another one, in a list with page numbers. */
  protected getNeighbourPage(page: Query, step: 1 | -1): Query {
    const pageField = this.paging.pageField!
    return markRaw({ ...page, [pageField]: page[pageField] + step })
  }

  protected isCreatedHere(item: T): boolean {
    return !this.getLoaded(item)
  }

  protected isStale(item: T): boolean {
    const state = this.getLoaded(item)?.state
    return state === 'stale' || state === 'afterGap'
  }

  protected isDone(item: T): boolean {
    return this.getLoaded(item)?.state === 'done'
  }

  /** False if only the app shows the row, because it was created here, or the member has dealt with it. */
  protected isListed(item: T): boolean {
    return !this.isCreatedHere(item) && !this.isDone(item)
  }

  /**
   * Creates records of what the member has just added. Leaves out all rows that were ever removed: if the response came late,
   * the member may already have found the new row in the reloaded list, and deleted it.
   */
  protected createNewRecords(rows: object[]): T[] {
    return this.prepareItems(rows).filter(item => !this.removedKeys.has(item.cacheKey()))
  }

  /** Adds new rows, such as a comment just written, at the top of the list, or at the bottom if it `goesUp`. */
  addNew(rows: object[]): void {
    const items = this.createNewRecords(rows)
    this.items = this.sortRows(this.goesUp ? [...this.items, ...items] : [...items, ...this.items])
    this.growth++
  }

  /** Removes a row from the list, but not from the server. Returns false if the list doesn't have the row. */
  remove(id: unknown, type?: string): boolean {
    const item = this.items.find(item => isSameId(item.getId(), id) && (!type || item.getType() === type))
    if (!item) return false
    this.items = this.items.filter(other => other !== item)
    this.markRemoved(item)
    return true
  }

  /** Puts a removed row back once the server lists it again. `formerItems` are the rows before its removal. */
  protected restore(item: T, formerItems: T[]): void {
    const isBackAfterReload = !!this.find(item)
    if (isBackAfterReload) return
    this.removedKeys.delete(item.cacheKey())
    this.reinsert(item, formerItems)
    // If the row was the last one of its page, others may follow it there by now. A reload would remove them if the row
    // still counted as fresh.
    this.markAllStale()
  }

  /** Makes the list ignore this item in late responses, even if it doesn't have the item yet. */
  private markRemoved(item: Model): void {
    this.removedKeys.set(item.cacheKey(), this.reloadCount)
    this.markRowsMoved()
  }

  /** Whether the item was removed since the last reload. */
  protected isRemoved(item: Model): boolean {
    return this.removedKeys.get(item.cacheKey()) === this.reloadCount
  }

  protected find(item: Model): T | undefined {
    return this.items.find(other => isSameItem(item, other))
  }

  private removeDeleted(item: Model): void {
    if (item.constructor !== this.settings.itemModel || this.isRemoved(item)) return
    const hadItem = this.remove(item.getId(), item.getType())
    if (!hadItem) this.markRemoved(item)
  }

  /** Keeps a row that the member has dealt with. Otherwise it would disappear when the list is reloaded. */
  private keepDoneRow(record: object): void {
    const loaded = this.getLoaded(record as T)
    if (!loaded || !this.items.includes(record as T)) return
    loaded.state = 'done'
    this.markRowsMoved()
  }

  /** To be called when a row may have left the list on the server. In a list with page numbers, later rows then move up. */
  protected markRowsMoved(): void {
    if (this.paging.pageField) this.markAllStale()
  }

  /** Marks all rows as stale. To be called when the list on the server has changed, or may have. */
  protected markAllStale(): void {
    for (const item of this.items) {
      const loaded = this.getLoaded(item)
      if (loaded?.state === 'fresh') loaded.state = 'stale'
    }
  }

  protected sortRows(items: T[]): T[] {
    return this.settings.compare ? items.sort(this.settings.compare) : items
  }

  protected makeRecord(row: object, extra?: object): T {
    // The same as `itemModel.from(row, extra)`, which the type of `itemModel` doesn't have.
    return Model.from.call(this.settings.itemModel, row, extra) as T
  }

  protected makeLastRecord(rows: object[]): T | undefined {
    const last = this.goesUp ? rows[0] : rows.at(-1)
    return last && this.makeRecord(last)
  }

  /** The rows in the order in which they were loaded. A list that `goesUp` loads the newest ones first. */
  protected getInLoadOrder(): T[] {
    return this.goesUp ? [...this.items].reverse() : this.items
  }
}
