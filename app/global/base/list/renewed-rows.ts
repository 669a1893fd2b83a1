import { markRaw, nextTick, toRaw } from 'vue'
import { changeFailed, getDataVersion, isOutdated, Reading } from '@/global/request/changes'
import { onGone } from '@/global/visit/while-open'
import { fetchPage } from './list-page'
import { ListRows } from './list-rows'
import type { ListSettings } from './list-settings'
import type { Model } from '../item/model'
import type { Query } from './paging'

/** More than this isn't read at a time to find out what has become of the rows in sight. */
const MOST_PAGES = 5

/**
 * Reads the rows of a list again in place, when `changes.ts` says so: the first page, and then the page of each loose row in
 * sight, until there is none. The others stay loose until the member scrolls there.
 */
export abstract class RenewedRows<T extends Model = Model> extends ListRows<T> {
  protected readonly reading: Reading
  /** The `round` in which the rows in sight are being read. */
  private seenIn?: number
  protected getInSight?: () => T[]

  constructor(settings: ListSettings<T>) {
    super(settings)
    this.reading = new Reading(this.readAgain, () => !this.closed && !!this.firstQuery)
    onGone(changeFailed.add(this.doubt))
  }

  /** For a page on its way that no longer fits to what is here. */
  protected abstract restartPendingLoad(): void

  /** To be called by the component that draws the list: it knows which rows are in sight. */
  setInSight(getInSight: () => T[]): void {
    this.getInSight = getInSight
  }

  /** Reads it again in place if the member has changed something since. */
  renew(): Promise<void> {
    return this.reading.renew()
  }

  /**
   * What the member has just made here stays, although no page has brought it. But once the site refuses to change it, or
   * doesn't answer, it may be gone: then the page of the row before it tells, or the first one.
   */
  private doubt(record: object): void {
    const { firstQuery } = this
    if (!firstQuery || this.goesUp || !this.items.includes(record as T) || this.getPage(record as T)) return
    this.pages.set(toRaw(record), this.getPage(this.getBefore(record as T)) ?? firstQuery)
    this.loose.add(toRaw(record))
  }

  /** Reads the first page and what is in sight. The rest follows once the member scrolls there. */
  private async readAgain(version: number): Promise<void> {
    this.round++
    this.markAllStale()
    if (await this.readPage(this.firstQuery!, version)) await this.readRest(version)
  }

  protected async readRest(version: number): Promise<void> {
    await this.reloadVisibleRows(version)
    this.reading.markReplaced(version)
    // A new row may follow the last one, such as the member's own answer.
    if (this.canLoadMore || !this.items.length || !this.getNext()) return
    this.canLoadMore = true
    this.growth++
  }

  /** To be called when the member has stopped scrolling. */
  async reloadVisibleRows(version = getDataVersion()): Promise<void> {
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
    this.restartPendingLoad()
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
    return !!this.paging.hasPageNumbers && !!row && this.isLoose(row)
  }

  private async readPage(query: Query, version: number, before?: T): Promise<boolean> {
    const { round } = this
    const page = await fetchPage(this.settings, { ...query }, { cache: false }).catch(
      error => void this.reading.markFailed(error),
    )
    // If the list has started over meanwhile, this page no longer belongs to it.
    if (!page || round !== this.round || this.closed || isOutdated(version)) return false
    this.mergePage(query, page.rows, before, this.paging.isLast?.(page.reply))
    return true
  }

  /** The query for what follows a row, or for the first page. There is none where only the last reply tells it. */
  protected getNext(row?: T): Query | undefined {
    const { isByRow, hasPageNumbers } = this.paging
    if (!isByRow && !hasPageNumbers) return
    if (!row) return this.firstQuery
    const query = markRaw({ ...this.getPage(row) })
    // What follows may have moved up to its page.
    if (!this.isMoved(row)) this.paging.next(query, this.items, undefined, row)
    return query
  }
}
