import { markRaw, toRaw } from 'vue'
import { getVersion, isOutdated, Reading, readFresh } from '@/global/request/changes'
import { HttpError } from '@/global/request/reply'
import { t } from '@/global/language/language'
import { $modal } from '@/global/dialog/modal'
import { ListRows } from './list-rows'
import { fetchPage, type ListPage, Refusal } from './list-page'
import type { ListSettings } from './list-settings'
import { Model } from '../item/model'
import { once, type Query } from './paging'
import { Skipped } from './skipped'
import { onReturn, whileOpen } from '../while-open'

/** What was read longer ago is read again when one comes back. */
const LONGEST = 600_000

/**
 * Rows that load a page at a time. `ListView` draws it and asks for more when its end comes near. After a change of the
 * member's, what is in sight is read again in place, as `changes.ts` tells.
 *
 *     const friends = new ListController({ itemModel: Friend, api: 'friend/fetch', getQueryData: () => ({ iLimit: 20 }) })
 */
export class ListController<T extends Model = Model> extends ListRows<T> {
  isFirstLoad = true
  isLoading = false
  /** What is sent with every load. */
  listData?: Query
  private searched: Query = {}
  private load?: AbortController
  private first?: Query
  private readonly reading: Reading
  private readAt = 0
  private getInSight: () => T[] = () => []

  constructor(settings: ListSettings<T>) {
    super(settings)
    whileOpen(() => () => this.load?.abort())
    this.reading = new Reading(this.readAgain, () => !this.closed && !!this.first)
    onReturn(() => this.reading.renew(settings.cache === false || Date.now() > this.readAt + LONGEST))
  }

  /** What draws the list tells which rows one is looking at. */
  isSeenBy(getInSight: () => T[]): void {
    this.getInSight = getInSight
  }

  /** What `ListView` does when its end comes near. */
  async loadMore(): Promise<void> {
    if (this.isLoading || !this.canLoadMore || this.closed) return
    this.noItems = false
    let lastKey = ''
    while (this.canLoadMore) {
      const query = (this.listData ??= this.makeQuery())
      const missed = this.skipped.take(this.items.length)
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

  /**
   * Newer rows where the site can tell them apart, else the whole list afresh. A list that goes up gets older ones, if
   * it has pages.
   */
  async refresh(): Promise<void> {
    if (this.goesUp && toRaw(this.paging) !== once) return this.retry()
    const isInterrupting = this.isLoading
    this.load?.abort()
    const hasNew = this.paging.hasNew && this.items.length > 0
    const query = hasNew ? { ...this.listData, sAction: 'new' } : this.makeQuery()
    this.round++
    const page = await this.ask(query, false, true)
    // Nobody else would take up the load that this one cut short.
    if (!page) return void (this.isWaiting ||= isInterrupting && !this.isLoading)
    if (hasNew) {
      this.addNew(page.rows)
      return void this.paging.next(this.listData!, this.items, page.reply)
    }
    const { items } = this
    Object.assign(this, { items: [], canLoadMore: true, isWaiting: false, hasUnlisted: false, listData: query })
    this.skipped = new Skipped()
    if (!this.add(page, items)) await this.loadMore()
  }

  /** Each page in its place: the first one, and those that one is looking at. */
  private async readAgain(version: number): Promise<void> {
    const round = ++this.round
    const inSight = this.getInSight().flatMap(item => this.origins.getQuery(item) ?? [])
    const read = async (query: Query) => {
      const page = await fetchPage(this.settings, { ...query }, { cache: false }).catch(() => undefined)
      // A search may have begun meanwhile: it brings the whole list afresh.
      if (!page || this.closed || round !== this.round || isOutdated(version)) return
      this.lay(query, page.rows)
      this.readAt = Date.now()
      this.reading.shows(version)
    }
    await Promise.all([...new Set([this.first!, ...inSight])].map(read))
  }

  /** Starts over with a fresh query. */
  doResetQuery(): void {
    this.load?.abort()
    Object.assign(this, { items: [], noItems: false, canLoadMore: true, isFirstLoad: true })
    this.isLoading = false
    this.first = undefined
    this.round++
    this.listData = this.makeQuery()
    void this.loadMore()
  }

  /** Starts over with other search fields; a load under way ends without a word. */
  onSearch(fields: Query = this.searched): void {
    this.searched = { ...fields }
    this.doResetQuery()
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
    const asked = markRaw({ ...query })
    const version = getVersion()
    const read = () => fetchPage(this.settings, { ...query }, { signal: load.signal, cache })
    try {
      const page = await (isRefresh ? readFresh(read) : read())
      return isOver() ? undefined : { ...page, query: asked, version: isRefresh ? getVersion() : version }
    } catch (error) {
      if (isOver()) return
      const hasAnswered = error instanceof Refusal || (error instanceof HttpError && error.status > 0)
      if (hasAnswered || isRefresh)
        $modal.alert((error instanceof Refusal && error.message) || t('Can not load data from server'))
      if (!isRefresh) Object.assign(this, { isWaiting: true, canLoadMore: !hasAnswered })
    } finally {
      if (this.load === load) this.isLoading = false
    }
  }

  /** Answers whether they brought anything new. */
  private add({ rows, reply, query, version }: ListPage, last?: T[]): boolean {
    this.skipped.addPage()
    const isFirst = !this.items.length
    if (isFirst) Object.assign(this, { first: query, readAt: Date.now() })
    const added = this.prepareItems(rows, last)
    this.origins.note(added, query)
    if (added.length) {
      this.items = this.arrange(this.goesUp ? [...added, ...this.items] : [...this.items, ...added])
      this.growth++
    }
    if (rows.length) this.paging.next(this.listData!, this.getLoaded(), reply, this.getLast(rows))
    // A short page doesn't end a list, only an empty one does, unless a row went while it was on its way.
    if (this.paging.isLast?.(reply) || (!rows.length && !this.skipped.gone)) this.end()
    this.isFirstLoad = false
    if (isFirst) this.reading.shows(version)
    else this.reading.adds(version)
    this.settings.whenLoaded?.(reply)
    return added.length > 0
  }

  private end(): void {
    this.canLoadMore = false
    this.noItems = !this.items.length
  }
}
