import { markRaw, onScopeDispose, toRaw } from 'vue'
import { listedChange, mayLackChange, soonAnswered, tick } from '@/global/request/changes'
import { HttpError } from '@/global/request/reply'
import { t } from '@/global/language/language'
import { $modal } from '@/global/dialog/modal'
import { BaseController } from './BaseController'
import { onClose } from './Controller'
import { itemDeleted } from './item-deleted'
import { KeptList } from './kept-list'
import { fetchPage, type ListPage, Refusal } from './list-page'
import type { ListSettings } from './list-settings'
import { Model } from './Model'
import { isSameId } from './values'
import { byPage, once, type Paging, type Query } from './paging'
import { Shifts } from './shifts'

/** So many rows are drawn at a time: a list that comes in one load may hold thousands. */
const PORTION = 50

/** What makes a list stand as it was when one comes back to it. */
const lasting = [
  'items',
  'drawn',
  'canLoadMore',
  'isFirstLoad',
  'noItems',
  'isWaiting',
  'listData',
  'shifts',
  'upTo',
] as const

/**
 * Rows that load a page at a time. `ListView` draws it and asks for more when its end comes near.
 *
 *     const friends = new ListController({ itemModel: Friend, apiService: 'friend/fetch', getQueryData: () => ({ iLimit: 20 }) })
 */
export class ListController<T extends Model = Model> extends BaseController {
  /** As they stand on the screen. */
  items: T[] = []
  canLoadMore = true
  isFirstLoad = true
  /** How many rows are on the screen so far. */
  drawn = PORTION
  /** The list is known to be empty. */
  noItems = false
  isLoading = false
  /** The last load went wrong: the next one waits for a scroll or a tap. */
  isWaiting = false
  /** Goes up when it is worth looking for the end of the list again, as after each load that brought new rows. */
  growth = 0
  /** Goes up when a refresh has put new records in the place of all rows: they are drawn afresh. */
  round = 0
  /** What is sent with every load. */
  listData?: Query
  readonly noMoreText: string
  readonly goesUp: boolean

  private readonly settings: ListSettings<T>
  private readonly paging: Paging
  private searched: Query = {}
  private load?: AbortController
  private readonly opened = tick()
  private isQuiet = false
  private readonly kept: KeptList
  private shifts = new Shifts()
  /** When the site was asked last. */
  private asked = 0
  /** The list shows whatever the member had changed by then. */
  protected upTo = 0
  /** What was taken off, and when: a page that was asked for before may still bring it. */
  private readonly removed = new Map<string, number>()

  constructor(settings: ListSettings<T>) {
    super()
    this.settings = settings
    this.paging = settings.paging ?? byPage
    this.noMoreText = settings.noMoreText ?? 'No more items'
    this.goesUp = settings.direction === 'up'
    this.kept = markRaw(new KeptList(settings))
    onClose(itemDeleted.add(this.dropDeleted))
    onClose(listedChange.add(this.takeChange))
    onScopeDispose(() => {
      this.load?.abort()
      const list = toRaw(this)
      if (!this.isFirstLoad)
        this.kept.leave(Object.fromEntries(lasting.map(field => [field, list[field]])), list.searched, list.upTo)
    }, true)
  }

  /** Answers whether the list stands as it was when its screen was left. */
  open(): boolean {
    if (this.listData) return false
    this.listData = this.makeQuery()
    const last = this.kept.find(this.listData)
    if (!last) return false
    this.searched = last.searched
    this.listData = this.makeQuery()
    Object.assign(this, last.state)
    return !this.isFirstLoad
  }

  /** Makes records of rows and leaves out those that the list has already. */
  prepareItems(rows: object[]): T[] {
    const extra = this.settings.getItemExtraData?.()
    const known = new Set(toRaw(this.items).map(item => toRaw(item).cacheKey()))
    return rows
      .map(row => this.makeRecord(row, extra))
      .filter(item => {
        if (item.getId() === undefined) return true
        const key = item.cacheKey()
        return !known.has(key) && !(this.removed.get(key)! > this.asked) && known.add(key)
      })
  }

  /** What `ListView` does when its end comes near. */
  async showMore(): Promise<void> {
    if (this.drawn < this.items.length) this.drawn += PORTION
    else await this.loadMore()
  }

  async loadMore(): Promise<void> {
    if (this.open() || this.isLoading || !this.canLoadMore || this.closed) return
    this.noItems = false
    let lastKey = ''
    while (this.canLoadMore) {
      const query = this.listData!
      const missed = this.shifts.take()
      if (missed) this.paging.afterRemoval?.(query, this.getLoaded(), missed)
      const page = await this.ask(query, Object.keys(this.searched).length ? false : this.settings.cache)
      if (!page || this.add(page)) return
      // Only known rows came, as after a removal or when others have come on top: new ones may follow. Only a site that
      // knows no pages sends the same ones over and over, unless another removal had the same page asked for again.
      const key = this.getLast(page.rows)?.cacheKey() ?? ''
      if (key && key === lastKey && !missed) this.end()
      lastKey = key
    }
  }

  /** What a tap on "Try again" does: it asks for what didn't come. */
  async retry(): Promise<void> {
    this.canLoadMore = true
    await this.loadMore()
  }

  /** Its pages only lead to older rows. */
  private get isThread(): boolean {
    return this.goesUp && toRaw(this.paging) !== once
  }

  /**
   * Newer rows where the site can tell them apart, else the whole list afresh. A list that goes up gets older ones, if it
   * has pages.
   */
  async refresh(): Promise<void> {
    if (this.isThread) return this.retry()
    const isInterrupting = this.isLoading
    this.load?.abort()
    const hasNew = this.paging.hasNew && this.items.length > 0
    const query = hasNew ? { ...this.listData, sAction: 'new' } : this.makeQuery()
    const page = await (hasNew ? this.ask(query, false, true) : this.askAnew(query))
    // Nobody else would take up the load that this one cut short.
    if (!page) return void (this.isWaiting ||= isInterrupting && !this.isLoading)
    if (hasNew) {
      this.addNew(page.rows)
      return void this.paging.next(this.listData!, this.items, page.reply)
    }
    Object.assign(this, { items: [], canLoadMore: true, isWaiting: false, listData: query })
    this.round++
    if (!this.add(page)) await this.loadMore()
  }

  /** What the member has done meanwhile may be missing in the reply: then the site is asked once more. */
  private async askAnew(query: Query): Promise<ListPage | undefined> {
    const page = await this.ask(query, false, true)
    if (!page || !mayLackChange(this.asked)) return page
    const { load } = this
    this.isLoading = true
    await soonAnswered()
    return load?.signal.aborted || this.closed ? undefined : this.ask(query, false, true)
  }

  /** Takes in what is newer than the rows here and has come by another way: written by the member, polled, pushed. */
  addNew(rows: object[]): void {
    const items = this.prepareItems(rows)
    this.items = this.arrange(this.goesUp ? [...this.items, ...items] : [...items, ...this.items])
    this.noItems &&= !this.items.length
    this.growth++
    this.upTo = tick()
  }

  /** Starts over with a fresh query. */
  doResetQuery(): void {
    this.load?.abort()
    Object.assign(this, { items: [], noItems: false, canLoadMore: true, isFirstLoad: true, drawn: PORTION })
    this.isLoading = false
    this.listData = this.makeQuery()
    void this.loadMore()
  }

  /** Starts over with other search fields; a load under way ends without a word. */
  onSearch(fields: Query = this.searched): void {
    this.searched = { ...fields }
    this.doResetQuery()
  }

  /** Takes an item off the list; no later row is skipped for it. */
  remove(id: unknown, type?: string): boolean {
    const item = this.items.find(item => isSameId(item.getId(), id) && (!type || item.getType() === type))
    if (!item) return false
    this.items = this.items.filter(other => other !== item)
    this.removed.set(item.cacheKey(), tick())
    this.noteDropped()
    this.noItems = !this.items.length && !this.canLoadMore
    return true
  }

  hasRemoved(item: T): boolean {
    return this.removed.has(item.cacheKey())
  }

  private dropDeleted(item: Model): void {
    if (item.constructor !== this.settings.itemModel || this.removed.has(item.cacheKey())) return
    if (this.remove(item.getId(), item.getType())) return
    // It may be on its way here.
    this.removed.set(item.cacheKey(), tick())
    this.noteDropped()
  }

  /**
   * For a row that stays here although the site lists it no longer, such as a friend request that was answered. Without
   * this the next page would skip a row for it.
   */
  noteDropped(): void {
    this.upTo = tick()
    if (!this.paging.afterRemoval) return
    this.shifts.addGone()
    // The page that ended the list may have been a row short already.
    if (this.canLoadMore || this.isWaiting || !this.shifts.countUnsure()) return
    this.canLoadMore = true
    this.growth++
  }

  /**
   * Reads again what may lack something that the member did just before the list was opened. Nobody has asked for that: it
   * fails without a word.
   */
  protected async takeChange(sent = 0): Promise<void> {
    // One that is under way asks again by itself.
    if (this.isQuiet || this.closed || !this.listData || this.isThread || this.opened < sent) return
    this.isQuiet = true
    try {
      await this.refresh()
    } finally {
      this.isQuiet = false
    }
  }

  private arrange(items: T[]): T[] {
    return this.settings.order ? items.sort(this.settings.order) : items
  }

  protected makeRecord(row: object, extra?: object): T {
    return Model.from.call(this.settings.itemModel, row, extra) as T
  }

  private getLast(rows: object[]): T | undefined {
    const last = this.goesUp ? rows[0] : rows.at(-1)
    return last && this.makeRecord(last)
  }

  /** The rows in the order in which they load. */
  private getLoaded(): T[] {
    return this.goesUp ? [...this.items].reverse() : this.items
  }

  private makeQuery(): Query {
    const query = { ...this.settings.getQueryData?.(), ...this.searched }
    this.paging.start(query)
    return query
  }

  /** Answers nothing when the reply must change nothing. A refresh that fails leaves the list as it was. */
  private async ask(query: Query, cache?: false, isRefresh = false): Promise<ListPage | undefined> {
    const load = (this.load = new AbortController())
    const isOver = () => load.signal.aborted || this.closed
    this.isLoading = true
    this.isWaiting &&= isRefresh
    this.asked = tick()
    try {
      const page = await fetchPage(this.settings, { ...query }, { signal: load.signal, cache })
      return isOver() ? undefined : page
    } catch (error) {
      if (isOver()) return
      const hasAnswered = error instanceof Refusal || (error instanceof HttpError && error.status > 0)
      if ((hasAnswered || isRefresh) && !this.isQuiet)
        $modal.alert((error instanceof Refusal && error.message) || t('Can not load data from server'))
      if (!isRefresh) Object.assign(this, { isWaiting: true, canLoadMore: !hasAnswered })
    } finally {
      if (this.load === load) this.isLoading = false
    }
  }

  /** Answers whether they brought anything new. */
  private add({ rows, reply }: ListPage): boolean {
    this.shifts.addPage(rows.length)
    if (!this.items.length) this.upTo = this.asked
    const added = this.prepareItems(rows)
    if (added.length) {
      this.items = this.arrange(this.goesUp ? [...added, ...this.items] : [...this.items, ...added])
      this.growth++
    }
    if (rows.length) this.paging.next(this.listData!, this.getLoaded(), reply, this.getLast(rows))
    // A short page doesn't end a list, only an empty one does, unless the list has changed while it was on its way.
    if (this.paging.isLast?.(reply) || (!rows.length && !this.shifts.isGoneAfter(this.asked))) this.end()
    this.isFirstLoad = false
    this.settings.onLoadMoreEnd?.(reply)
    return added.length > 0
  }

  private end(): void {
    this.canLoadMore = false
    this.noItems = !this.items.length
  }
}
