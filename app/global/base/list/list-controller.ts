import { markRaw, toRaw, watch } from 'vue'
import { $modal } from '@/global/dialog/modal'
import { changeUnsure, getVersion, isOutdated, Reading, readFresh } from '@/global/request/changes'
import { HttpError, Refusal } from '@/global/request/reply'
import { explain } from '@/global/request/send'
import { ListRows } from './list-rows'
import { fetchPage, type ListPage } from './list-page'
import type { ListSettings } from './list-settings'
import { itemActed } from '../item/item-events'
import { Model } from '../item/model'
import { once, type Query } from './paging'
import { Skipped } from './skipped'
import { onGone, onSeenAgain, whileOpen } from '@/global/visit/while-open'

/**
 * A list that loads its rows a page at a time. `ListView` draws it, and asks for the next page when the end comes near.
 * After the member has changed something, the pages in sight are read again in place, as `changes.ts` tells.
 *
 *     const friends = new ListController({ itemModel: Friend, apiService: 'friend/fetch', query: { iLimit: 20 } })
 */
export class ListController<T extends Model = Model> extends ListRows<T> {
  isFirstLoad = true
  isLoading = false
  /** Why the last page didn't come, while the list is waiting. */
  error?: unknown
  /** That of the next page. */
  listData?: Query
  private searched: Query = {}
  private load?: AbortController
  private firstQuery?: Query
  private readonly reading: Reading
  /** Pages that were out of sight when the list was read again: they may show what has changed since. */
  private unread = new Set<Query>()
  protected getInSight?: () => T[]

  constructor(settings: ListSettings<T>) {
    super(settings)
    let isInterrupted = false
    whileOpen(() => () => {
      isInterrupted = this.isLoading
      this.load?.abort()
    })
    this.reading = new Reading(this.readAgain, () => !this.closed && !!this.firstQuery)
    onSeenAgain(isOld => {
      // The member may have left before the first page was even asked for.
      const isMissing = this.isFirstLoad && !!this.getInSight
      if (isInterrupted || this.isWaiting || isMissing) void this.retry()
      isInterrupted = false
      // What was answered before goes now.
      const hasUnlisted = this.unlisted.size > 0
      this.unlisted.clear()
      return this.reading.renewOld(isOld || hasUnlisted || settings.cache === false)
    })
    whileOpen(() => changeUnsure.add(() => void this.renew()))
    onGone(itemActed.add(item => void (this.find(item) && !this.unlisted.size && this.reading.renew())))
  }

  /** To be called by the component that draws the list: it knows which rows are in sight. */
  setInSight(getInSight: () => T[]): void {
    this.getInSight = getInSight
  }

  /** Loads the first page before the list is in sight, once `isReady` is true. */
  loadAhead(isReady: () => boolean): void {
    watch(isReady, isReady => isReady && void this.loadMore(), { immediate: true })
  }

  async loadMore(): Promise<void> {
    if (this.isLoading || !this.canLoadMore || this.closed) return
    let lastKey = ''
    while (this.canLoadMore) {
      const query = (this.listData ??= this.makeQuery())
      const missed = this.skipped.take(this.items.length)
      if (missed) this.paging.afterRemoval?.(query, this.getLoaded(), missed)
      // What didn't serve must not come again out of the cache.
      const isNew = this.isWaiting || Object.keys(this.searched).length > 0
      const page = await this.ask(query, isNew ? false : this.settings.cache)
      if (!page || this.add(page)) return
      // The page has brought only rows that are here already, because others were deleted or added before them. The
      // next one may bring new ones. But if the same page comes twice, the site has only this one, unless it was asked
      // for again on purpose.
      const key = this.getLast(page.rows)?.cacheKey() ?? ''
      if (key && key === lastKey && !missed) this.canLoadMore = false
      lastKey = key
    }
  }

  /** For a page on its way that no longer fits to what is here. */
  protected askAnew(): void {
    if (!this.isLoading) return
    this.load?.abort()
    this.isLoading = false
    void this.loadMore()
  }

  /** For "Try again": loads the page that didn't come. */
  async retry(): Promise<void> {
    this.canLoadMore = true
    await this.loadMore()
  }

  /**
   * For a list that is pulled down. A conversation loads its next older page, which belongs there. Other lists load
   * only newer rows if the site can tell which these are, or else start over.
   */
  async refresh(): Promise<void> {
    if (this.goesUp && toRaw(this.paging) !== once) return this.retry()
    const hasInterrupted = this.isLoading
    this.load?.abort()
    const isForNew = this.paging.hasNew && this.items.length > 0
    const query = isForNew ? { ...this.listData, sAction: 'new' } : this.makeQuery()
    this.round++
    const page = await this.ask(query, false, true)
    // This has ended another load, which must be begun again: at the next scroll or tap.
    if (!page) return void (this.isWaiting ||= hasInterrupted && !this.isLoading)
    if (isForNew) {
      this.addNew(page.rows)
      return void this.paging.next(this.listData!, this.items, page.reply)
    }
    await this.replaceAll(page, query)
  }

  /**
   * Shows what the member has just made here. If the site's answer lacks one of the fields that its row can't do without,
   * the list is read again in place.
   */
  addMade(row: Record<string, any> | undefined, ...needed: string[]): void {
    if (row && needed.every(field => row[field])) this.addNew([row])
    else void this.renew()
  }

  /** Reads it again in place if the member has changed something since. */
  renew(): Promise<void> {
    return this.reading.renew()
  }

  private async replaceAll(page: ListPage, query: Query): Promise<void> {
    const { items } = this
    Object.assign(this, { items: [], canLoadMore: true, isWaiting: false, listData: query })
    this.unlisted.clear()
    this.skipped = new Skipped()
    if (!this.add(page, items)) await this.loadMore()
  }

  /** Reads the first page and those in sight. The others follow once the member scrolls there. */
  private async readAgain(version: number): Promise<void> {
    this.round++
    const inSight = this.getPagesInSight()
    this.unread = new Set(this.items.flatMap(item => this.origins.getQuery(item) ?? []))
    if (!(await this.readPages([this.firstQuery!, ...inSight], version))) return
    this.reading.shows(version)
    void this.readSeen()
    // A new row may follow the last one, such as the member's own answer.
    if (this.canLoadMore || !this.items.length || this.paging.isLast) return
    this.canLoadMore = true
    this.growth++
  }

  /** To be called when the member has stopped scrolling. */
  async readSeen(): Promise<void> {
    if (!this.unread.size || this.closed) return
    await this.readPages(this.getPagesInSight().filter(page => this.unread.has(page)))
  }

  private getPagesInSight(): Query[] {
    return (this.getInSight?.() ?? []).flatMap(item => this.origins.getQuery(item) ?? [])
  }

  /** Puts each in its place. Answers whether one has come. */
  private async readPages(pages: Query[], version = getVersion()): Promise<boolean> {
    const { round } = this
    const read = async (query: Query) => {
      this.unread.delete(query)
      const page = await fetchPage(this.settings, { ...query }, { cache: false }).catch(
        error => void this.reading.misses(error),
      )
      // If the list has started over meanwhile, this page no longer belongs to it.
      if (round !== this.round) return false
      const hasCome = !!page && !this.closed && !isOutdated(version)
      const outdated = hasCome ? this.lay(query, page.rows) : query
      if (outdated) this.unread.add(outdated)
      return hasCome
    }
    return (await Promise.all([...new Set(pages)].map(read))).includes(true)
  }

  doResetQuery(): void {
    this.load?.abort()
    Object.assign(this, { items: [], canLoadMore: true, isFirstLoad: true })
    this.isLoading = false
    this.firstQuery = undefined
    this.round++
    this.listData = this.makeQuery()
    void this.loadMore()
  }

  onSearch(fields: Query = this.searched): void {
    this.searched = { ...fields }
    this.doResetQuery()
  }

  /** What it asks for before the member searches. */
  getStart(): Query {
    const { query } = this.settings
    return { ...(typeof query === 'function' ? query() : query) }
  }

  private makeQuery(): Query {
    const query = { ...this.getStart(), ...this.searched }
    this.paging.start(query)
    return query
  }

  /** Answers nothing if the page didn't come, or comes too late. A refresh that fails leaves the list as it was. */
  private async ask(query: Query, cache?: false, isRefresh = false): Promise<ListPage | undefined> {
    const load = (this.load = new AbortController())
    const isOver = () => load.signal.aborted || this.closed
    this.isLoading = true
    this.isWaiting &&= isRefresh
    const asked = markRaw({ ...query })
    let version = 0
    const read = () => {
      version = getVersion()
      return fetchPage(this.settings, { ...query }, { signal: load.signal, cache })
    }
    try {
      const page = await (isRefresh ? readFresh(read) : read())
      return isOver() ? undefined : { ...page, query: asked, version }
    } catch (error) {
      if (isOver()) return
      const hasAnswered = error instanceof Refusal || (error instanceof HttpError && error.status > 0)
      if (hasAnswered || isRefresh) void $modal.alert(explain(error, 'Can not load data from server'))
      if (!isRefresh) Object.assign(this, { error, isWaiting: true, canLoadMore: !hasAnswered })
    } finally {
      if (this.load === load) this.isLoading = false
    }
  }

  /** Answers whether the page has brought new rows. `last` holds the rows of the list before it started over. */
  private add({ rows, reply, query, version }: ListPage, last?: T[]): boolean {
    this.skipped.addPage()
    // In a conversation, something new may have come before the first page.
    const isFirst = this.isFirstLoad || !this.items.length
    if (isFirst) this.firstQuery = query
    const added = this.prepareItems(rows, last)
    this.origins.note(added, query)
    if (added.length) {
      this.items = this.arrange(this.goesUp ? [...added, ...this.items] : [...this.items, ...added])
      this.growth++
    }
    if (rows.length) this.paging.next(this.listData!, this.getLoaded(), reply, this.getLast(rows))
    // The list ends with an empty page, and not with a short one. But if a row was deleted meanwhile, even an empty
    // page may have skipped one.
    if (this.paging.isLast?.(reply) || (!rows.length && !this.skipped.gone)) this.canLoadMore = false
    this.isFirstLoad = false
    if (isFirst) this.reading.shows(version)
    else this.reading.adds(version)
    this.settings.onLoadMoreEnd?.(reply)
    return added.length > 0
  }
}
