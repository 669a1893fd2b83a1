import { markRaw, toRaw } from 'vue'
import { changeDone, changeFailed } from '@/global/request/changes'
import { BaseController } from '../base-controller'
import { itemDeleted, keepItemsInSync } from '../item/item-events'
import { Model } from '../item/model'
import { renewRecord } from '@/global/request/records'
import { isSameId, isSameItem } from '@/global/request/values'
import { onDestroyed } from '@/global/visit/while-open'
import type { ListPage } from './list-page'
import type { ListSettings } from './list-settings'
import { byPage, type Paging, type Query } from './paging'

/** The rows of a list, with what the member has added and removed. `ListController` loads them. */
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
  /**
   * The rows that the server has listed. If a reload doesn't find such a row any more, it's removed. All other rows stay: the
   * member has just created them, or with `keepsDone` has dealt with them, for example accepted a friend request.
   */
  private readonly listedRows = markRaw(new WeakSet<object>())
  /** The query for the next page. */
  listData?: Query
  /** The number of rows on the first page, once that has loaded. */
  protected pageSize?: number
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
    else onDestroyed(changeFailed.add(this.allowRemoval))
    keepItemsInSync(() => this.items)
  }

  /** True until the first page has loaded. */
  get isFirstLoad(): boolean {
    return this.pageSize === undefined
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
   * Puts the rows that were loaded again in the place of all others, except for those that only the app shows. Conversations
   * override this, and need the rows that the list had at the request.
   */
  protected replaceItems(rows: T[], _itemsAtRequest: T[]): void {
    const formerItems = this.items
    this.markListed(rows)
    this.items = rows
    for (const item of formerItems) {
      if (!this.isListed(item) && !this.find(item)) this.reinsert(item, formerItems)
    }
    this.items = this.sortRows(this.items)
    this.growth++
  }

  /**
   * Adds the former rows below the last one that was loaded again. If all `rows` are new, others may be missing between them
   * and the former ones, so none is added.
   */
  protected addRowsBelow(rows: T[]): T[] {
    const lastKnown = this.findLastKnown(rows)
    const hasGap = lastKnown < 0 && rows.length > 0
    const rowsBelow = hasGap ? [] : this.getListedRows().slice(lastKnown + 1)
    return this.joinPages(rows, this.getInLoadOrder(rowsBelow.filter(row => !rows.includes(row))))
  }

  /**
   * Returns the index of the last listed row that was loaded again, or -1 if all `rows` are new. Rows from further down don't
   * count, because they may have moved up, for example because of a new message. In a conversation, no row moves.
   */
  protected findLastKnown(rows: T[]): number {
    const listedRows = this.getListedRows().slice(0, this.goesUp ? undefined : rows.length)
    return listedRows.indexOf(this.getInLoadOrder(rows).findLast(row => listedRows.includes(row))!)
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

  protected markListed(items: T[]): void {
    for (const item of items) this.listedRows.add(toRaw(item))
  }

  /** False if only the app shows the row, because it was created here, or the member has dealt with it. */
  protected isListed(item: T): boolean {
    return this.listedRows.has(toRaw(item))
  }

  /**
   * Creates records of what the member has just added. Leaves out all rows that were ever removed: if the response came late,
   * the member may already have found the new row in the reloaded list, and deleted it.
   */
  protected createNewRecords(rows: object[]): T[] {
    return this.prepareItems(rows).filter(item => !this.removedKeys.has(item.cacheKey()))
  }

  /**
   * Adds new rows, such as a comment just written, at the top of the list, or at the bottom if it `goesUp`. Returns their
   * records.
   */
  addNew(rows: object[]): T[] {
    const items = this.createNewRecords(rows)
    this.items = this.sortRows(this.goesUp ? [...this.items, ...items] : [...items, ...this.items])
    this.growth++
    return items
  }

  /** Removes a row from the list, but not from the server. Returns false if the list doesn't have the row. */
  remove(id: unknown, type?: string): boolean {
    const item = this.items.find(item => isSameId(item.getId(), id) && (!type || item.getType() === type))
    if (!item) return false
    this.items = this.items.filter(other => other !== item)
    this.markRemoved(item)
    this.adaptNextQuery()
    return true
  }

  /** Puts a removed row back once the server lists it again. `formerItems` are the rows before its removal. */
  protected restore(item: T, formerItems: T[]): void {
    const isBackAfterReload = !!this.find(item)
    if (isBackAfterReload) return
    this.removedKeys.delete(item.cacheKey())
    this.reinsert(item, formerItems)
  }

  /** Makes the list ignore this item in late responses, even if it doesn't have the item yet. */
  private markRemoved(item: Model): void {
    this.removedKeys.set(item.cacheKey(), this.reloadCount)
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

  /**
   * A reload never removes a row that the member has just created. But if a change of it has failed, somebody else may have
   * deleted it. The change may have failed on another screen, which has a record of its own for the same item.
   */
  private allowRemoval(record: object): void {
    const row = record instanceof Model && this.find(record)
    if (row) this.markListed([row])
  }

  /** Keeps a row that the member has dealt with. Otherwise it would disappear when the list is reloaded. */
  private keepDoneRow(record: object): void {
    if (!this.items.includes(record as T)) return
    this.listedRows.delete(toRaw(record))
    this.adaptNextQuery()
  }

  /** With `keepsDone`: the rows that the member has dealt with since the list opened. */
  protected getDoneRows(): T[] {
    return this.settings.keepsDone ? this.items.filter(item => !this.isListed(item)) : []
  }

  protected sortRows(items: T[]): T[] {
    return this.settings.compare ? items.sort(this.settings.compare) : items
  }

  protected makeRecord(row: object, extra?: object): T {
    // The same as `itemModel.from(row, extra)`, which the type of `itemModel` doesn't have.
    return Model.from.call(this.settings.itemModel, row, extra) as T
  }

  /** Makes the query ask for what follows a `page`. `items` are all rows up to there. Returns false after the last page. */
  protected updateNextQuery(query: Query, items: T[], { rows, reply }: ListPage): boolean {
    const lastRow = this.goesUp ? rows[0] : rows.at(-1)
    if (lastRow) this.paging.next(query, this.getInLoadOrder(items), this.makeRecord(lastRow), reply)
    // A short page isn't always the last one, but an empty one is.
    return !!lastRow && !this.paging.isLast?.(reply)
  }

  /** To be called when a row may have left the list on the server, because the next page then begins further up. */
  protected adaptNextQuery(): void {
    if (this.listData) this.paging.afterRemoval?.(this.listData, this.getInLoadOrder(), this.getListedRows().at(-1))
  }

  /** The rows in the order in which they were loaded. A list that `goesUp` loads the newest ones first. */
  protected getInLoadOrder(items = this.items): T[] {
    return this.goesUp ? [...items].reverse() : items
  }

  /** The rows that the server has listed, in the order in which they were loaded. */
  protected getListedRows(): T[] {
    return this.getInLoadOrder().filter(this.isListed)
  }

  /** Adds the next page to the rows before it. */
  protected joinPages<R>(rows: R[], nextPage: R[]): R[] {
    return this.goesUp ? [...nextPage, ...rows] : [...rows, ...nextPage]
  }
}
