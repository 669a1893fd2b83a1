import { markRaw, nextTick, toRaw, watch } from 'vue'
import { $modal } from '@/global/dialog/modal'
import { changeFailed, changeUnsure, getVersion, isOutdated, Reading, readFresh } from '@/global/request/changes'
import { HttpError, Refusal } from '@/global/request/reply'
import { explain } from '@/global/request/send'
import { ListRows } from './list-rows'
import { fetchPage, type ListPage } from './list-page'
import type { ListSettings } from './list-settings'
import { itemActed } from '../item/item-events'
import { Model } from '../item/model'
import { once, type Query } from './paging'
import { onGone, onSeenAgain, whileOpen } from '@/global/visit/while-open'

/** More than this isn't read at a time to find out what has become of the rows in sight. */
const MOST_PAGES = 5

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
  private readonly reading: Reading
  /** The `round` in which the rows in sight are being read. */
  private seenIn?: number
  protected getInSight?: () => T[]

  constructor(settings: ListSettings<T>) {
    super(settings)
    let isInterrupted = false
    whileOpen(() => () => {
      isInterrupted = this.isLoading
      this.load?.abort()
      // Not everything heeds that: what comes all the same is dropped, and must not hold up the next try.
      this.isLoading = false
    })
    this.reading = new Reading(this.readAgain, () => !this.closed && !!this.firstQuery)
    onSeenAgain(isOld => {
      // The member may have left before the first page was even asked for.
      const isMissing = this.isFirstLoad && !!this.getInSight
      const retryLost = () => void (this.isWaiting && this.retry())
      // What is on its way may have got lost while the phone slept.
      if (this.isLoading) watch(() => this.isLoading, retryLost, { once: true })
      else if (isInterrupted || this.isWaiting || isMissing) void this.retry()
      isInterrupted = false
      // What was answered before goes now.
      const hasUnlisted = this.unlisted.size > 0
      this.unlisted.clear()
      return this.reading.renewOld(isOld || hasUnlisted || settings.cache === false)
    })
    whileOpen(() => changeUnsure.add(() => void this.renew()))
    onGone(itemActed.add(item => void (this.find(item) && !this.unlisted.size && this.reading.renew())))
    onGone(changeFailed.add(this.doubt))
  }

  /**
   * What the member has just made here stays on top, although no page has brought it. But once the site refuses to change it,
   * or doesn't answer, it may be gone: then the first page tells.
   */
  private doubt(record: object): void {
    const { firstQuery } = this
    if (!firstQuery || this.settings.order || !this.items.includes(record as T) || this.getPage(record as T)) return
    this.pages.set(toRaw(record), firstQuery)
    this.loose.add(toRaw(record))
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
    this.goOn()
    while (this.canLoadMore) {
      const query = this.listData!
      // What didn't serve must not come again out of the cache.
      const isNew = this.isWaiting || Object.keys(this.searched).length > 0
      const page = await this.ask(query, isNew ? false : this.settings.cache)
      if (!page || this.add(page)) return
      // The page has brought only rows that are here already, because others were deleted or added before them. The
      // next one may bring new ones. But if the same page comes twice, the site has only this one.
      const key = this.getLast(page.rows)?.cacheKey() ?? ''
      if (key && key === lastKey) this.canLoadMore = false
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
    this.load?.abort()
    const isForNew = this.paging.hasNew && !!this.firstQuery && this.items.length > 0
    if (isForNew) this.goOn()
    const query = isForNew ? { ...this.listData, sAction: 'new' } : this.makeQuery()
    this.round++
    const page = await this.ask(query, false, true)
    // This has ended another load, or the end has come into sight meanwhile.
    this.growth++
    if (!page) return
    this.isLoading = false
    const seen = this.getInSight?.() ?? []
    if (isForNew) {
      if (page.rows.length) this.lay(this.firstQuery!, page.rows)
    } else {
      // Whoever has scrolled on meanwhile stays there.
      if (!this.getNext() || this.items.indexOf(seen[0]!) <= 0) return this.replaceAll(page)
      this.firstQuery = page.query
      this.loosen()
      this.lay(page.query, page.rows, undefined, this.paging.isLast?.(page.reply))
    }
    // At once: if the grey row at the end went until it's looked for, the screen would jump.
    if (seen.includes(this.items.at(-1)!)) void this.loadMore()
    // The pull has ended: on a slow line, each page in sight would hold it up.
    void (isForNew ? this.readSeen() : this.readRest(page.version))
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

  private async replaceAll(page: ListPage): Promise<void> {
    const { items } = this
    Object.assign(this, { items: [], canLoadMore: true, isWaiting: false, listData: { ...page.query } })
    this.unlisted.clear()
    if (!this.add(page, items)) await this.loadMore()
  }

  /** Reads the first page and what is in sight. The rest follows once the member scrolls there. */
  private async readAgain(version: number): Promise<void> {
    this.round++
    this.loosen()
    if (await this.readPage(this.firstQuery!, version)) await this.readRest(version)
  }

  private async readRest(version: number): Promise<void> {
    await this.readSeen(version)
    this.reading.shows(version)
    // A new row may follow the last one, such as the member's own answer.
    if (this.canLoadMore || !this.items.length || !this.getNext()) return
    this.canLoadMore = true
    this.growth++
  }

  /** To be called when the member has stopped scrolling. */
  async readSeen(version = getVersion()): Promise<void> {
    const { round } = this
    if (this.seenIn === round) return
    this.seenIn = round
    for (let pages = 0; pages < MOST_PAGES && round === this.round; pages++) {
      // Only then the rows that have just come are drawn.
      await nextTick()
      const seen = this.getInSight?.() ?? []
      this.leaveTorn(seen)
      const row = seen.find(this.isLoose)
      if (!row || !(await this.readAround(row, version))) break
    }
    if (this.seenIn === round) this.seenIn = undefined
  }

  /** What follows a gap further down comes again after what is missing there. Otherwise a quick flick would lead past it. */
  private leaveTorn(seen: T[]): void {
    const place = this.items.indexOf(this.torn!)
    if (!this.getNext() || place < 0 || !seen.length || seen.some(item => this.items.indexOf(item) >= place)) return
    this.items = this.items.slice(0, place)
    this.canLoadMore = true
    this.askAnew()
    this.growth++
  }

  /** Reads what the site has in the place of a row in sight. Answers whether that has come. */
  private readAround(seen: T, version: number): Promise<boolean> {
    // Its page is read once, from the first of its rows that is loose. Where those before this one are sure by now, others
    // have pushed it on: then what follows them is read.
    const [first] = this.getRows(this.getPage(seen)!)
    const row = this.items.slice(this.items.indexOf(first!)).find(this.isLoose)!
    const before = this.getBefore(row)
    return this.isMoved(before) ? this.readByNumber(row, before!, version) : this.readBehind(row, before, version)
  }

  /** Reads the page that has brought a row. */
  private async readByNumber(row: T, before: T, version: number): Promise<boolean> {
    const page = this.getPage(row)!
    if (!(await this.readPage(page, version))) return false
    const rows = this.getRows(page)
    // Only what follows the row has come: others were deleted before it, and it's on an earlier page by now.
    if (rows[0] === row && this.isLoose(row))
      for (const item of rows.filter(this.isLoose)) this.pages.set(toRaw(item), this.getPage(before)!)
    return true
  }

  /** Reads what follows the row before it. */
  private async readBehind(row: T, before: T | undefined, version: number): Promise<boolean> {
    if (!(await this.readPage(this.getNext(before) ?? this.getPage(row)!, version, before))) return false
    if (!this.isLoose(row) || this.getBefore(row) !== before) return true
    // Asked again, the site would answer the same: it has other pages by now, or no longer knows the row before this one.
    this.loose.delete(toRaw(row))
    return true
  }

  /** What a page has brought, as far as the site still lists it. */
  private getRows(page: Query): T[] {
    return this.items.filter(item => this.isListed(item) && this.getPage(item) === page)
  }

  private getBefore(row: T): T | undefined {
    return this.items.slice(0, this.items.indexOf(row)).findLast(this.isListed)
  }

  /** It may be on another page by now: a number names the same rows only as long as nothing has changed before them. */
  private isMoved(row?: T): boolean {
    return !!this.paging.isCounted && !!row && this.isLoose(row)
  }

  private async readPage(query: Query, version: number, before?: T): Promise<boolean> {
    const { round } = this
    const page = await fetchPage(this.settings, { ...query }, { cache: false }).catch(
      error => void this.reading.misses(error),
    )
    // If the list has started over meanwhile, this page no longer belongs to it.
    if (!page || round !== this.round || this.closed || isOutdated(version)) return false
    this.lay(query, page.rows, before, this.paging.isLast?.(page.reply))
    return true
  }

  /** The query for what follows a row, or for the first page. There is none where only the last reply tells it. */
  private getNext(row?: T): Query | undefined {
    const { isByRow, isCounted } = this.paging
    if (!isByRow && !isCounted) return
    if (!row) return this.firstQuery
    const query = markRaw({ ...this.getPage(row) })
    // What follows may have moved up to its page.
    if (!this.isMoved(row)) this.paging.next(query, this.items, undefined, row)
    return query
  }

  /** The next page begins behind the last row, or is the first one if none is left. */
  private goOn(): void {
    this.listData ??= this.makeQuery()
    Object.assign(this.listData, this.getNext(this.getLoaded().findLast(this.isListed)))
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
      // Loading ends only as its rows are taken: if the grey one went before they come, the screen would jump.
      if (!isOver()) return { ...page, query: asked, version }
    } catch (error) {
      if (!isOver()) {
        const hasAnswered = error instanceof Refusal || (error instanceof HttpError && error.status > 0)
        if (hasAnswered || isRefresh) void $modal.alert(explain(error, 'Can not load data from server'))
        if (!isRefresh) Object.assign(this, { error, isWaiting: true, canLoadMore: !hasAnswered })
      }
    }
    if (this.load === load) this.isLoading = false
  }

  /** Answers whether the page has brought new rows. `last` holds the rows of the list before it started over. */
  private add({ rows, reply, query, version }: ListPage, last?: T[]): boolean {
    const isFirst = this.isFirstLoad || !!last
    this.isLoading = false
    if (isFirst) this.firstQuery = query
    const { length } = this.items
    const end = this.getLast(rows)
    // Others have added more than a page: what is new on this one stands before the rows that they have pushed on to it.
    if (this.paging.isCounted && end && this.find(end)) this.lay(query, rows)
    const added = this.prepareItems(rows, last)
    this.note(added, query)
    if (added.length) {
      this.items = this.arrange(this.goesUp ? [...added, ...this.items] : [...this.items, ...added])
      this.growth++
    }
    if (end) this.paging.next(this.listData!, this.getLoaded(), reply, end)
    // The list ends with an empty page, and not with a short one.
    if (this.paging.isLast?.(reply) || !rows.length) this.canLoadMore = false
    this.isFirstLoad = false
    if (isFirst) this.reading.shows(version)
    else this.reading.adds(version)
    // The member has taken off something meanwhile: the page may have moved.
    if (this.paging.isCounted && isOutdated(version)) this.loosen()
    this.settings.onLoadMoreEnd?.(reply)
    return this.items.length > length
  }
}
