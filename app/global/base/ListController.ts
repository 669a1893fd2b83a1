import { onScopeDispose } from 'vue'
import { $http2 } from '@/global/request/http2'
import { HttpError, isRefused, type Reply } from '@/global/request/reply'
import { t } from '@/global/language/language'
import { $modal } from '@/global/dialog/modal'
import { BaseController } from './BaseController'
import { Model } from './Model'
import { isSameId } from './values'
import { byPage, type Paging, type Query } from './paging'

export interface ListSettings<T extends Model> {
  /** The request path; with `method: 'post'` for the lists that the site wants asked that way. */
  apiService: string
  method?: 'get' | 'post'
  itemModel: new () => T
  /** Asked at the start and at every reset: page size, owner, order … */
  getQueryData?: () => Query
  paging?: Paging
  /** Where the rows stand in the reply, if it isn't the list itself. */
  getRows?: (reply: any) => unknown
  /** Laid over every row of a batch. */
  getItemExtraData?: () => object
  /** The quiet last line of a list that has rows. */
  noMoreText?: string
  /** False: the site is asked again each time that the list opens. */
  cache?: false
  /** After every good load. */
  onLoadMoreEnd?: (reply: any) => void
}

/**
 * Rows that load a page at a time. `ListView` draws it and asks for more when its end comes near.
 *
 *     const friends = new ListController({ itemModel: Friend, apiService: 'friend/fetch', getQueryData: () => ({ iLimit: 20 }) })
 */
export class ListController<T extends Model = Model> extends BaseController {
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
  noMoreText: string

  private readonly settings: ListSettings<T>
  private readonly paging: Paging
  private searched: Query = {}
  private load?: AbortController
  private removed = 0
  private pageSize = 1
  /** Pages that are asked again after removals. */
  private repeated = 0

  constructor(settings: ListSettings<T>) {
    super()
    this.settings = settings
    this.paging = settings.paging ?? byPage
    this.noMoreText = settings.noMoreText ?? 'No more items'
    onScopeDispose(() => this.load?.abort(), true)
  }

  /** Makes records of rows and leaves out those that the list has already. */
  prepareItems(rows: object[]): T[] {
    const extra = this.settings.getItemExtraData?.()
    const known = new Set(this.items.map(item => item.cacheKey()))
    return rows
      .map(row => Model.from.call(this.settings.itemModel, row, extra) as T)
      .filter(item => item.getId() === undefined || (!known.has(item.cacheKey()) && known.add(item.cacheKey())))
  }

  async loadMore(): Promise<void> {
    if (this.isLoading || !this.canLoadMore || this.closed) return
    const query = (this.listData ??= this.makeQuery())
    if (this.removed) {
      const pages = Math.ceil(this.removed / this.pageSize)
      this.paging.afterRemoval?.(query, this.items, pages)
      this.repeated = pages
      this.removed = 0
    }
    this.noItems = false

    const { growth } = this
    const reply = await this.ask(query, Object.keys(this.searched).length ? false : this.settings.cache)
    const rows = reply && this.readRows(reply)
    if (!rows) return
    this.add(rows, reply)
    // A page asked again may bring nothing new, but the one behind it will. Any other waits for the next scroll.
    if (this.repeated && this.repeated-- && growth === this.growth) await this.loadMore()
  }

  /** What a tap on "Try again" does. After a refusal only a fresh start helps. */
  async retry(): Promise<void> {
    if (this.canLoadMore) await this.loadMore()
    else this.doResetQuery()
  }

  /** Newer rows on top where the site can tell them apart, else the whole list afresh. */
  async refresh(): Promise<void> {
    const isInterrupting = this.isLoading
    this.load?.abort()
    const hasNew = this.paging.hasNew && this.items.length > 0
    const query = hasNew ? { ...this.listData, sAction: 'new' } : this.makeQuery()
    const reply = await this.ask(query, false, true)
    const rows = reply && this.readRows(reply)
    // Nobody else would take up the load that this one cut short.
    if (!rows) return void (this.isWaiting ||= isInterrupting && !this.isLoading)
    if (!hasNew) {
      Object.assign(this, { items: [], canLoadMore: true, isWaiting: false, removed: 0, listData: query })
      return this.add(rows, reply)
    }
    this.items = [...this.prepareItems(rows), ...this.items]
    this.paging.next(this.listData!, this.items, reply)
    this.growth++
  }

  /** Starts over with a fresh query. */
  doResetQuery(): void {
    this.load?.abort()
    Object.assign(this, { items: [], noItems: false, canLoadMore: true, isFirstLoad: true, removed: 0 })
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
    this.items.splice(index, 1)
    this.removed++
    this.noItems = !this.items.length && !this.canLoadMore
    return true
  }

  private makeQuery(): Query {
    const query = { ...this.settings.getQueryData?.(), ...this.searched }
    this.paging.start(query)
    return query
  }

  /** Answers the reply, or nothing when it must change nothing. A refresh that fails leaves the list as it was. */
  private async ask(query: Query, cache?: false, isRefresh = false): Promise<any> {
    const { apiService, method = 'get' } = this.settings
    const load = (this.load = new AbortController())
    this.isLoading = true
    this.isWaiting &&= isRefresh
    try {
      const reply = await $http2[method]<Reply>(apiService, { ...query }, { signal: load.signal, cache })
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
    const rows = this.settings.getRows ? this.settings.getRows(reply) : reply
    if (Array.isArray(rows)) return rows
    this.isWaiting = true
  }

  private add(rows: object[], reply: any): void {
    this.pageSize = Math.max(this.pageSize, rows.length)
    const added = this.prepareItems(rows)
    this.items.push(...added)
    if (added.length) this.growth++
    if (rows.length) this.paging.next(this.listData!, this.items, reply)
    // A short page doesn't end a list, only an empty one does.
    if (!rows.length || this.paging.isLast?.(reply)) this.canLoadMore = false
    this.noItems = !this.items.length && !this.canLoadMore
    this.isFirstLoad = false
    this.settings.onLoadMoreEnd?.(reply)
  }
}
