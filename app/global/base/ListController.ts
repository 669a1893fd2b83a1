import { onScopeDispose, toRaw } from 'vue'
import { tick } from '@/global/request/changes'
import { $http2, type HttpSettings } from '@/global/request/http2'
import { HttpError, isRefused } from '@/global/request/reply'
import { t } from '@/global/language/language'
import { $modal } from '@/global/dialog/modal'
import { BaseController } from './BaseController'
import { Model } from './Model'
import { isSameId, readList } from './values'
import { byPage, type Paging, type Query } from './paging'
import { Shifts } from './shifts'

interface Rows<T extends Model> {
  itemModel: new () => T
  /** Asked at the start and at every reset: page size, owner, order … */
  getQueryData?: () => Query
  paging?: Paging
  /** Where the rows stand in the reply, if it isn't the list itself. */
  getRows?: (reply: any) => unknown
  /** Laid over every row of a batch. */
  getItemExtraData?: () => object
  /** 'up' for a conversation: older rows come on top, and the newest stands at the bottom. So does each page of it. */
  direction?: 'up'
  /** The quiet last line of a list that has rows. */
  noMoreText?: string
  /** False: the site is asked again each time that the list opens. */
  cache?: false
  /** After every good load. */
  onLoadMoreEnd?: (reply: any) => void
}

interface FromSite {
  /** The request path; with `method: 'post'` for the lists that the site wants asked that way. */
  apiService: string
  method?: 'get' | 'post'
  load?: undefined
}

interface FromElsewhere {
  /** Answers what the site would, from another server or from what the app has. */
  load: (query: Query, settings: HttpSettings) => Promise<unknown>
}

export type ListSettings<T extends Model> = Rows<T> & (FromSite | FromElsewhere)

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
  /** The list is known to be empty. */
  noItems = false
  isLoading = false
  /** The last load went wrong: the next one waits for a scroll or a tap. */
  isWaiting = false
  /** Goes up when it is worth looking for the end of the list again, as after each load that brought new rows. */
  growth = 0
  /** What is sent with every load. */
  listData?: Query
  readonly noMoreText: string
  readonly goesUp: boolean

  private readonly settings: ListSettings<T>
  private readonly paging: Paging
  private searched: Query = {}
  private load?: AbortController
  private readonly shifts = new Shifts()
  /** When the site was asked last. */
  private asked = 0
  /** What was taken off, and when: a page that was asked for before may still bring it. */
  private readonly removed = new Map<string, number>()

  constructor(settings: ListSettings<T>) {
    super()
    this.settings = settings
    this.paging = settings.paging ?? byPage
    this.noMoreText = settings.noMoreText ?? 'No more items'
    this.goesUp = settings.direction === 'up'
    onScopeDispose(() => this.load?.abort(), true)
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

  async loadMore(): Promise<void> {
    if (this.isLoading || !this.canLoadMore || this.closed) return
    this.noItems = false
    let lastKey = ''
    while (this.canLoadMore) {
      const query = (this.listData ??= this.makeQuery())
      const missed = this.shifts.take()
      if (missed) this.paging.afterRemoval?.(query, this.getLoaded(), missed)
      const reply = await this.ask(query, Object.keys(this.searched).length ? false : this.settings.cache)
      const rows = reply && this.readRows(reply)
      if (!rows || this.add(rows, reply)) return
      // Only known rows came, as after a removal or when others have come on top: new ones may follow. Only a site that
      // knows no pages sends the same ones over and over.
      const key = this.getLast(rows)?.cacheKey() ?? ''
      if (key && key === lastKey) this.end()
      lastKey = key
    }
  }

  /** What a tap on "Try again" does: it asks for what didn't come. */
  async retry(): Promise<void> {
    this.canLoadMore = true
    await this.loadMore()
  }

  /** Newer rows where the site can tell them apart, else the whole list afresh. A list that goes up gets older ones. */
  async refresh(): Promise<void> {
    if (this.goesUp) return this.retry()
    const isInterrupting = this.isLoading
    this.load?.abort()
    const hasNew = this.paging.hasNew && this.items.length > 0
    const query = hasNew ? { ...this.listData, sAction: 'new' } : this.makeQuery()
    const reply = await this.ask(query, false, true)
    const rows = reply && this.readRows(reply)
    // Nobody else would take up the load that this one cut short.
    if (!rows) return void (this.isWaiting ||= isInterrupting && !this.isLoading)
    if (hasNew) {
      this.addNew(rows)
      return void this.paging.next(this.listData!, this.items, reply)
    }
    Object.assign(this, { items: [], canLoadMore: true, isWaiting: false, listData: query })
    if (!this.add(rows, reply)) await this.loadMore()
  }

  /** Takes in what is newer than the rows here and has come by another way: written by the member, polled, pushed. */
  addNew(rows: object[]): void {
    const items = this.prepareItems(rows)
    this.items = this.goesUp ? [...this.items, ...items] : [...items, ...this.items]
    this.noItems &&= !this.items.length
    this.growth++
  }

  /** Starts over with a fresh query. */
  doResetQuery(): void {
    this.load?.abort()
    Object.assign(this, { items: [], noItems: false, canLoadMore: true, isFirstLoad: true })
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
    const index = this.items.findIndex(item => isSameId(item.getId(), id) && (!type || item.getType() === type))
    if (index < 0) return false
    const [item] = this.items.splice(index, 1)
    this.removed.set(item!.cacheKey(), tick())
    this.noteDropped()
    this.noItems = !this.items.length && !this.canLoadMore
    return true
  }

  /**
   * For a row that stays here although the site lists it no longer, such as a friend request that was answered. Without
   * this the next page would skip a row for it.
   */
  noteDropped(): void {
    if (!this.paging.afterRemoval) return
    this.shifts.addGone()
    // The page that ended the list may have been a row short already.
    if (this.canLoadMore || this.isWaiting || !this.shifts.countUnsure()) return
    this.canLoadMore = true
    this.growth++
  }

  private makeRecord(row: object, extra?: object): T {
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

  /** Answers the reply, or nothing when it must change nothing. A refresh that fails leaves the list as it was. */
  private async ask(query: Query, cache?: false, isRefresh = false): Promise<any> {
    const { settings } = this
    const load = (this.load = new AbortController())
    this.isLoading = true
    this.isWaiting &&= isRefresh
    this.asked = tick()
    try {
      const options = { signal: load.signal, cache, isLoad: true }
      const reply = await (settings.load
        ? settings.load({ ...query }, options)
        : $http2[settings.method ?? 'get'](settings.apiService, { ...query }, options))
      if (load.signal.aborted || this.closed) return
      // Even a reply of nothing at all ends the wait.
      if (!isRefused(reply)) return reply || {}
      this.fail(reply.error_message, isRefresh)
    } catch (error) {
      if (load.signal.aborted || this.closed) return
      const isLost = !(error instanceof HttpError && error.status)
      if (isLost && !isRefresh) this.isWaiting = true
      else this.fail('', isRefresh)
    } finally {
      if (this.load === load) this.isLoading = false
    }
  }

  private fail(message = '', isRefresh: boolean): void {
    $modal.alert(message || t('Can not load data from server'))
    if (!isRefresh) Object.assign(this, { canLoadMore: false, isWaiting: true })
  }

  private readRows(reply: any): object[] | undefined {
    const rows = toRows(this.settings.getRows ? this.settings.getRows(reply) : reply)
    this.isWaiting ||= !rows
    return rows
  }

  /** Answers whether they brought anything new. */
  private add(rows: object[], reply: any): boolean {
    this.shifts.addPage(rows.length)
    const added = this.prepareItems(rows)
    if (added.length) {
      this.items = this.goesUp ? [...added, ...this.items] : [...this.items, ...added]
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

/**
 * The site sends an empty list as `false` or `null` as well, and one that has lost a row as an object with numbers for
 * names. Anything else is no list.
 */
function toRows(list: unknown): object[] | undefined {
  if (!list) return []
  if (typeof list === 'object' && Object.keys(list).every(key => /^\d+$/.test(key)))
    return readList(Object.values(list))
}
