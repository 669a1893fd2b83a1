import { markRaw, toRaw } from 'vue'
import { changeDone } from '@/global/request/changes'
import { BaseController } from '../base-controller'
import { isSameItem, itemDeleted, shareChanges } from '../item/item-events'
import { Model } from '../item/model'
import { isSameId } from '@/global/request/values'
import { onGone } from '@/global/visit/while-open'
import { layPage } from './lay-page'
import type { ListSettings } from './list-settings'
import { Origins } from './origins'
import { byPage, type Paging, type Query } from './paging'
import { Skipped } from './skipped'

/** The rows of a list: which ones it has, in which order, and which ones have left it. `ListController` loads them. */
export class ListRows<T extends Model = Model> extends BaseController {
  /** In the order in which they stand on the screen. */
  items: T[] = []
  /** More may follow the last row. */
  canLoadMore = true
  /** The last load has failed: the next one waits until the member scrolls or taps. */
  isWaiting = false
  /**
   * Goes up whenever rows have come or more may follow: whoever draws the list looks again whether its end is in sight.
   */
  growth = 0
  readonly goesUp: boolean

  readonly settings: ListSettings<T>
  protected readonly paging: Paging
  protected readonly origins = markRaw(new Origins<T>())
  /** Rows that have stayed although the site may list them no longer. */
  protected readonly unlisted = markRaw(new Set<object>())
  protected skipped = new Skipped()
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
    shareChanges(() => this.items)
  }

  /** The site has answered, and there are none. */
  get noItems(): boolean {
    return !this.items.length && !this.canLoadMore && !this.isWaiting
  }

  /** Makes records of rows. Leaves out those that the list has already, or that were removed from it. */
  prepareItems(rows: object[], last: T[] = []): T[] {
    const known = new Set(toRaw(this.items).map(item => toRaw(item).cacheKey()))
    return this.readRows(rows, last).filter(item => {
      if (item.getId() === undefined) return true
      const key = item.cacheKey()
      return !known.has(key) && !this.isRemoved(item) && known.add(key)
    })
  }

  /** A row that is among the `last` ones keeps its record, which takes over the new fields. */
  protected readRows(rows: object[], last: T[]): T[] {
    const known = new Map(last.map(item => [item.cacheKey(), item]))
    const extra = this.settings.getItemExtraData?.()
    return rows.map(row => {
      const record = this.makeRecord(row, extra)
      return this.origins.lay(record, record.getId() === undefined ? undefined : known.get(record.cacheKey()))
    })
  }

  /**
   * Replaces the rows that have come with this query by those that it brings now. Answers the query for another page that
   * must be read again after that.
   */
  protected lay(query: Query, rows: object[]): Query | undefined {
    const items = this.getLoaded()
    const before = items.filter(item => this.origins.getQuery(item) === query)
    const fresh = this.readRows(rows, items).filter(item => !this.isRemoved(item))
    if (this.unlisted.size) return
    this.origins.note(fresh, query)
    // What has no id can't be told from what comes now.
    const stays = (item: T) => item.getId() !== undefined || !before.includes(item) || fresh.includes(item)
    const laid = layPage(items, before, this.goesUp ? fresh.reverse() : fresh).filter(stays)
    this.skipped.gone += Math.max(items.length - laid.length, 0)
    const pushed = before.filter(item => !fresh.includes(item) && laid.includes(item))
    const next = this.paging.isCounted ? this.passOn(pushed, laid) : undefined
    this.items = this.arrange(this.goesUp ? laid.reverse() : laid)
    this.growth++
    return next
  }

  /** New rows have pushed these on to the next page. It's answered, because it tells whether they're still there. */
  private passOn(pushed: T[], laid: T[]): Query | undefined {
    const next = pushed.length ? this.origins.getQuery(laid[laid.indexOf(pushed.at(-1)!) + 1]) : undefined
    if (next) this.origins.note(pushed, next)
    return next
  }

  /** Adds rows that are newer than all others, such as a comment that the member has just written. */
  addNew(rows: object[]): void {
    const items = this.prepareItems(rows)
    this.items = this.arrange(this.goesUp ? [...this.items, ...items] : [...items, ...this.items])
    this.growth++
  }

  /** Answers whether the list had it. */
  remove(id: unknown, type?: string): boolean {
    const item = this.items.find(item => isSameId(item.getId(), id) && (!type || item.getType() === type))
    if (!item) return false
    this.items = this.items.filter(other => other !== item)
    this.removed.set(item.cacheKey(), this.round)
    if (!this.unlisted.delete(toRaw(item))) this.noteGone()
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
    this.noteGone()
  }

  /** Otherwise the next page would skip a row, and reading the list again would remove this one. */
  private noteUnlisted(record: object): void {
    if (!this.items.includes(record as T)) return
    this.unlisted.add(toRaw(record))
    this.noteGone()
  }

  /** The site's list has become shorter by one. */
  private noteGone(): void {
    if (!this.paging.afterRemoval) return
    this.skipped.gone++
    // The site may have removed the row before it answered the last page: then that page has skipped a row.
    if (this.canLoadMore || this.isWaiting || !this.skipped.unsure) return
    this.canLoadMore = true
    this.growth++
  }

  protected arrange(items: T[]): T[] {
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
  protected getLoaded(): T[] {
    return this.goesUp ? [...this.items].reverse() : this.items
  }
}
