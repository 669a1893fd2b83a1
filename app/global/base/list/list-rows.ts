import { markRaw, toRaw } from 'vue'
import { Controller } from '../controller'
import { itemChanged, itemDeleted } from '../item/item-events'
import { Model } from '../item/model'
import { isSameId } from '../item/values'
import { onGone } from '../while-open'
import { layPage } from './lay-page'
import type { ListSettings } from './list-settings'
import { Origins } from './origins'
import { byPage, type Paging, type Query } from './paging'
import { Skipped } from './skipped'

/** What stands in a list, and what has left it. How rows come is the part of `ListController`. */
export class ListRows<T extends Model = Model> extends Controller {
  /** As they stand on the screen. */
  items: T[] = []
  /** The list is known to be empty. */
  noItems = false
  /** More may follow the last row. */
  canLoadMore = true
  /** The last load went wrong: the next one waits for a scroll or a tap. */
  isWaiting = false
  /** Goes up when it is worth looking for the end of the list again, as after each load that brought new rows. */
  growth = 0
  readonly noMoreText: string
  readonly goesUp: boolean

  protected readonly settings: ListSettings<T>
  protected readonly paging: Paging
  protected readonly origins = markRaw(new Origins<T>())
  /** Some rows are no longer on the site's list. */
  protected isAnswered = false
  protected skipped = new Skipped()
  /** Goes up each time that the list is read again. */
  protected round = 0
  /** What was taken off, and in which round: until the next one, a page may still bring it. */
  protected readonly removed = new Map<string, number>()

  constructor(settings: ListSettings<T>) {
    super()
    this.settings = settings
    this.noMoreText = settings.noMoreText ?? ''
    this.paging = settings.paging ?? byPage
    this.goesUp = !!settings.goesUp
    onGone(itemDeleted.add(this.dropDeleted))
    onGone(itemChanged.add(({ item, fields }) => void Object.assign(this.find(item) ?? {}, fields)))
  }

  /** Makes records of rows and leaves out those that the list has already. */
  prepareItems(rows: object[], last: T[] = []): T[] {
    const known = new Set(toRaw(this.items).map(item => toRaw(item).cacheKey()))
    return this.readRows(rows, last).filter(item => {
      if (item.getId() === undefined) return true
      const key = item.cacheKey()
      return !known.has(key) && !this.isTakenOff(item) && known.add(key)
    })
  }

  /** Those that are among the `last` ones stay, and hold what has come. */
  protected readRows(rows: object[], last: T[]): T[] {
    const known = new Map(last.map(item => [item.cacheKey(), item]))
    const extra = this.settings.getExtraFields?.()
    return rows.map(row => {
      const record = this.makeRecord(row, extra)
      return this.origins.lay(record, record.getId() === undefined ? undefined : known.get(record.cacheKey()))
    })
  }

  /** Lays a page that was read again over the rows that came with the same query. */
  protected lay(query: Query, rows: object[]): void {
    const items = this.getLoaded()
    const before = items.filter(item => this.origins.getQuery(item) === query)
    const fresh = this.readRows(rows, items).filter(item => !this.isTakenOff(item))
    if (this.isAnswered) return
    this.origins.note(fresh, query)
    const laid = layPage(items, before, this.goesUp ? fresh.reverse() : fresh)
    this.skipped.gone += Math.max(items.length - laid.length, 0)
    this.items = this.arrange(this.goesUp ? laid.reverse() : laid)
    this.noItems = !this.items.length && !this.canLoadMore
    this.growth++
  }

  /** Takes in what is newer than the rows here and has come by another way: written by the member, polled, pushed. */
  addNew(rows: object[]): void {
    const items = this.prepareItems(rows)
    this.items = this.arrange(this.goesUp ? [...this.items, ...items] : [...items, ...this.items])
    this.noItems &&= !this.items.length
    this.growth++
  }

  /** Takes an item off the list; no later row is skipped for it. */
  remove(id: unknown, type?: string): boolean {
    const item = this.items.find(item => isSameId(item.getId(), id) && (!type || item.getType() === type))
    if (!item) return false
    this.items = this.items.filter(other => other !== item)
    this.removed.set(item.cacheKey(), this.round)
    this.noteGone()
    this.noItems = !this.items.length && !this.canLoadMore
    return true
  }

  protected isTakenOff(item: Model): boolean {
    return this.removed.get(item.cacheKey()) === this.round
  }

  private find(item: Model): T | undefined {
    if (item.constructor !== this.settings.itemModel) return
    return this.items.find(other => other.cacheKey() === item.cacheKey())
  }

  private dropDeleted(item: Model): void {
    if (item.constructor !== this.settings.itemModel || this.isTakenOff(item)) return
    if (this.remove(item.getId(), item.getType())) return
    // It may be on its way here.
    this.removed.set(item.cacheKey(), this.round)
    this.noteGone()
  }

  /**
   * For a row that stays here although the site lists it no longer, such as a friend request that was answered. Without
   * this the next page would skip a row for it, and reading again would take it off.
   */
  noteDropped(): void {
    this.isAnswered = true
    this.noteGone()
  }

  private noteGone(): void {
    if (!this.paging.afterRemoval) return
    this.skipped.gone++
    // The page that ended the list may have been a row short already.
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
