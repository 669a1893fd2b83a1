import { markRaw, toRaw } from 'vue'
import { changeDone } from '@/global/request/changes'
import { BaseController } from '../base-controller'
import { isSameItem, itemDeleted, followChanges } from '../item/item-events'
import { Model } from '../item/model'
import { renewRecord } from '@/global/request/records'
import { isSameId } from '@/global/request/values'
import { onGone } from '@/global/visit/while-open'
import type { ListSettings } from './list-settings'
import { byPage, type Paging, type Query } from './paging'

/**
 * The rows of a list: which ones it has, in which order, and which ones have left it. `ListController` loads them, and
 * `RenewedRows` reads them again.
 *
 * Others write and delete while the member reads. So a page is only believed to tell which rows follow one another: `mergePage`
 * puts these where they belong, and leaves all others alone. A row is loose as long as nothing tells that it still follows
 * the one before it. Once the member sees it, its page is read again.
 */
export class ListRows<T extends Model = Model> extends BaseController {
  /** In the order in which they stand on the screen. */
  items: T[] = []
  /** More may follow the last row. */
  canLoadMore = true
  /** The last load has failed: the next one waits until the member scrolls or taps. */
  hasLoadFailed = false
  /**
   * Goes up whenever rows have come or more may follow: whoever draws the list looks again whether its end is in sight.
   */
  growth = 0
  readonly goesUp: boolean

  readonly settings: ListSettings<T>
  protected readonly paging: Paging
  /**
   * The page on which each row stands, as far as is known. A page is the query that has asked for it: this very object, and
   * not one with the same fields.
   */
  protected readonly pages = markRaw(new WeakMap<object, Query>())
  /** Rows that have stayed although the site may list them no longer. */
  protected readonly unlisted = markRaw(new Set<object>())
  /** The first page. */
  protected firstQuery?: Query
  /** Rows that may no longer follow the one before them. */
  protected loose = markRaw(new Set<object>())
  /** The row before which others are missing: more were added than a page brings. */
  protected torn?: T
  /** How often the list was read again. */
  protected round = 0
  /**
   * The rows that were removed, and in which round. A page that was asked for in the same round may still bring them.
   */
  protected readonly removed = new Map<string, number>()

  constructor(settings: ListSettings<T>) {
    super()
    this.settings = settings
    this.paging = settings.paging ?? byPage
    this.goesUp = !!settings.goesUp
    onGone(itemDeleted.add(this.dropDeleted))
    if (settings.keepsDone) onGone(changeDone.add(this.noteUnlisted))
    followChanges(() => this.items)
  }

  /** The site has answered, and there are none. */
  get noItems(): boolean {
    return !this.items.length && !this.canLoadMore && !this.hasLoadFailed
  }

  /** Makes records of the rows that the list doesn't have yet. */
  prepareItems(rows: object[], last: T[] = []): T[] {
    const known = new Set(toRaw(this.items).map(item => toRaw(item).cacheKey()))
    return this.createRecords(rows, last).filter(item => item.getId() === undefined || !known.has(item.cacheKey()))
  }

  /**
   * Makes records of rows, of each one once, and of none that was removed. A row that is among the `last` ones keeps its
   * record, which takes over the new fields.
   */
  protected createRecords(rows: object[], last: T[]): T[] {
    const known = new Map(last.map(item => [item.cacheKey(), item]))
    const extra = this.settings.getItemExtraData?.()
    const come = new Set<string>()
    return rows.flatMap(row => {
      const record = this.makeRecord(row, extra)
      if (record.getId() === undefined) return record
      const key = record.cacheKey()
      if (come.has(key) || this.isRemoved(record)) return []
      come.add(key)
      return renewRecord(known.get(key) ?? record, record)
    })
  }

  /**
   * Puts a page over the rows that are here. It begins behind the row `before`, where that is known, and tells which rows
   * follow one another on the site: a loose one that stood between them here and hasn't come is gone. All others stay.
   */
  protected mergePage(query: Query, rows: object[], before?: T, isEnd = !rows.length): void {
    const { items } = this
    const fresh = this.createRecords(rows, items)
    const known = fresh.filter(this.isListed)
    const start = query === this.firstQuery ? 0 : items.indexOf(before!) + 1 || items.indexOf(known[0]!)
    // Nothing tells where it belongs.
    if (start < 0) return
    const end = isEnd ? items.length : Math.max(items.indexOf(known.at(-1)!) + 1, start)
    // What has no id can't be told from what comes now.
    const isOther = (item: T) => !fresh.includes(item) && (item.getId() !== undefined || this.getPage(item) !== query)
    const above = items.slice(0, start).filter(isOther)
    const below = items.slice(end).filter(isOther)
    // Behind a new row at the end of the page, more of them may follow.
    const next = below.find(this.isListed)
    if (fresh.includes(this.torn!)) this.torn = undefined
    if (next && fresh.at(-1) !== known.at(-1)) {
      this.loose.add(toRaw(next))
      this.torn = next
    }
    this.setPage(fresh, query)
    this.items = [...above, ...fresh, ...below]
    for (const item of items.slice(start, end)) if (isOther(item) && !this.isLoose(item)) this.reinsert(item, items)
    this.items = this.sortRows(this.items)
    this.growth++
  }

  /** Puts a row behind the nearest one of `items` that stood before it there and is still here. */
  protected reinsert(item: T, items: T[]): void {
    const isHere = (row: T) => this.items.includes(row)
    const place = items.indexOf(item)
    const before = items.slice(0, place).findLast(isHere)
    const after = items.slice(place).find(isHere)
    this.items.splice(before ? this.items.indexOf(before) + 1 : Math.max(this.items.indexOf(after!), 0), 0, item)
  }

  /** This page has brought these rows. */
  protected setPage(items: T[], query: Query): void {
    for (const item of items) {
      this.pages.set(toRaw(item), query)
      this.loose.delete(toRaw(item))
      this.unlisted.delete(toRaw(item))
    }
  }

  protected getPage(item?: T): Query | undefined {
    return item && this.pages.get(toRaw(item))
  }

  protected isLoose(item: T): boolean {
    return this.loose.has(toRaw(item))
  }

  /** The site's pages should have it, other than what the member has just made here, or is done with. */
  protected isListed(item: T): boolean {
    return !!this.getPage(item) && !this.unlisted.has(toRaw(item))
  }

  /** Makes records of what the member has made. Where the answer to that is late, it may have been here, and be gone again. */
  protected createNewRecords(rows: object[]): T[] {
    return this.prepareItems(rows).filter(item => !this.removed.has(item.cacheKey()))
  }

  /** Adds rows that are newer than all others, such as a comment that the member has just written. */
  addNew(rows: object[]): void {
    const items = this.createNewRecords(rows)
    this.items = this.sortRows(this.goesUp ? [...this.items, ...items] : [...items, ...this.items])
    this.growth++
  }

  /** Answers whether the list had it. */
  remove(id: unknown, type?: string): boolean {
    const item = this.items.find(item => isSameId(item.getId(), id) && (!type || item.getType() === type))
    if (!item) return false
    this.items = this.items.filter(other => other !== item)
    this.removed.set(item.cacheKey(), this.round)
    this.unlisted.delete(toRaw(item))
    if (this.paging.hasPageNumbers) this.markAllStale()
    return true
  }

  protected isRemoved(item: Model): boolean {
    return this.removed.get(item.cacheKey()) === this.round
  }

  protected find(item: Model): T | undefined {
    return this.items.find(other => isSameItem(item, other))
  }

  private dropDeleted(item: Model): void {
    if (item.constructor !== this.settings.itemModel || this.isRemoved(item)) return
    if (this.remove(item.getId(), item.getType())) return
    // It may be on a page that is still on its way.
    this.removed.set(item.cacheKey(), this.round)
    if (this.paging.hasPageNumbers) this.markAllStale()
  }

  /** Otherwise reading the list again would remove it. */
  private noteUnlisted(record: object): void {
    if (!this.items.includes(record as T)) return
    this.unlisted.add(toRaw(record))
    if (this.paging.hasPageNumbers) this.markAllStale()
  }

  /** The site's list has changed, or may have. */
  protected markAllStale(): void {
    this.loose = markRaw(new Set(this.items.filter(this.isListed).map(toRaw)))
  }

  protected sortRows(items: T[]): T[] {
    return this.settings.order ? items.sort(this.settings.order) : items
  }

  protected makeRecord(row: object, extra?: object): T {
    return Model.from.call(this.settings.itemModel, row, extra) as T
  }

  protected getLast(rows: object[]): T | undefined {
    const last = this.goesUp ? rows[0] : rows.at(-1)
    return last && this.makeRecord(last)
  }

  /** The rows in the order in which they load. */
  protected getInLoadOrder(): T[] {
    return this.goesUp ? [...this.items].reverse() : this.items
  }
}
