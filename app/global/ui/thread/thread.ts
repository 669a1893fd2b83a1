import { markRaw, toRaw } from 'vue'
import { ListController } from '@/global/base/list/list-controller'
import { fetchPage } from '@/global/base/list/list-page'
import type { ListSettings } from '@/global/base/list/list-settings'
import { singlePage, type Query } from '@/global/base/list/paging'
import type { Model } from '@/global/base/item/model'
import { isSet, readRows } from '@/global/request/values'
import { repeat } from '@/global/visit/repeat'
import { closeKeyboard } from '@/global/device/state'
import { $modal } from '@/global/dialog/modal'
import { t } from '@/global/language/language'
import { $http2, type HttpSettings } from '@/global/request/http2'
import { ifRefused } from '@/global/request/reply'
import { isEmpty } from '@/global/text/validator'
import type { Message } from './message'

const PERIOD = 3000
/** More than this isn't read at a time to find out what was missed. */
const MOST_PAGES = 5
/** For whoever would lose their place otherwise. */
const MANY_PAGES = 50

interface Request {
  api: string
  data: Query
}

/** How one kind of thread differs from another. */
interface ThreadSettings<T extends Message> {
  itemModel: new () => T
  /** The field that the site sets for the member's own messages, if the id of the sender doesn't tell. */
  ownFlag?: string
  /** Answers the newest messages, or with `iMaxId` the ones before that. */
  page: Omit<Request, 'data'> & Pick<ListSettings<T>, 'load' | 'getRows'> & { data: Query | (() => Query) }
  /** Older ones than those of the first page can't be had. */
  isShort?: boolean
  /** Answers the messages after `iLastId`. It's asked every three seconds. */
  news?: Request
  /** Takes a new message as `sBody`, and answers its record. */
  post?: Request
}

const getPlace = (message?: Message) => message?.place ?? Number(message?.getId() ?? 0)

/**
 * A conversation: the newest message stands at the bottom. `ThreadList` draws it with a `MessageRow` for each.
 *
 *     const thread = new Thread({
 *       itemModel: DiscussionMessage,
 *       ownFlag: 'canEdit',
 *       page: { api: 'goal/discussionUserFetch', data: { iLimit: 10, iId, sType, sAction: 'more' } },
 *       news: { api: 'goal/discussionGetNew', data: { iId, sType } },
 *     })
 *
 * Nothing is missing between messages that a page has brought. What comes by itself stands on top of them, although
 * something may be missing before it, until a page has joined both.
 */
export class Thread<T extends Message = Message> extends ListController<T> {
  private readonly thread: ThreadSettings<T>
  /** Something may have come that no page has brought yet. */
  protected isBehind = false
  /** The newest page, if it has come before the answer to the first question. */
  private early?: unknown
  /** What was here when one of the newest pages was asked for, by its first row. */
  private readonly before = markRaw(new WeakMap<object, T[]>())

  constructor(thread: ThreadSettings<T>) {
    const { data } = thread.page
    const markOldest = (query: Query, items: Model[]) => {
      const oldest = (items as T[]).findLast(item => this.isJoined(item) && item.getId() && item.place === undefined)
      if (oldest) query.iMaxId = oldest.getId()
    }
    super({
      itemModel: thread.itemModel,
      load: (query, settings) => this.loadPage(query, settings),
      query: data,
      paging: thread.isShort ? singlePage : { start: () => {}, next: markOldest },
      goesUp: true,
      order: (a, b) => getPlace(a) - getPlace(b) || 0,
      // Others may have written meanwhile.
      cache: false,
    })
    this.thread = thread
    if (thread.news) repeat(PERIOD, this.loadNews)
    else repeat(2000, async () => !this.isBehind || this.catchUp())
  }

  protected override makeRecord(row: Record<string, unknown>, extra?: object): T {
    const { ownFlag } = this.thread
    const message = super.makeRecord(row, extra)
    if (ownFlag) message.isMine = isSet(row[ownFlag])
    return message
  }

  protected isJoined(message: T): boolean {
    return !!this.getPage(message)
  }
  /** The last message before which nothing is missing. */
  protected getJoined(): T | undefined {
    return this.items.findLast(this.isJoined)
  }

  private isReadingOlder(): boolean {
    const seen = this.getInSight?.() ?? []
    return seen.length > 0 && !seen.includes(this.items.at(-1)!)
  }

  /** A page takes over what has come before it. */
  override prepareItems(rows: object[], last: T[] = []): T[] {
    const loose = this.items.filter(message => !this.isJoined(message))
    this.items = this.items.filter(this.isJoined)
    const items = super.prepareItems(rows, [...last, ...loose])
    this.items.push(...loose.filter(message => !items.includes(message)))
    return items
  }

  /** What is older than all pages comes again with its own. */
  protected override sortRows(items: T[]): T[] {
    const all = super.sortRows(items)
    return all.slice(Math.max(all.findIndex(this.isJoined), 0))
  }

  /** The newest page reaches back to what is here: if nobody has looked for a while, it's longer than others. */
  private async loadPage(query: Query, settings: HttpSettings): Promise<unknown> {
    if (this.isFirstLoad && this.early) return this.early
    const { api, load, getRows } = this.thread.page
    const ask = async (query: Query) => {
      const reply = await (load?.(query, settings) ?? $http2.post(api, query, settings))
      return getRows?.(reply ?? {}) ?? reply
    }
    const before = this.items
    const first = await ask(query)
    let rows = readRows(first)
    if (!rows || isSet(query.iMaxId) || this.isFirstLoad) return first
    const read = (row: object) => this.makeRecord({ ...row })
    const last = getPlace(this.getJoined())
    const most = this.thread.isShort ? 1 : this.isReadingOlder() ? MANY_PAGES : MOST_PAGES
    for (let pages = 1; rows[0] && pages < most && getPlace(read(rows[0])) > last; pages++) {
      // What is new shows although the site refuses a page before it.
      const asking = ask({ ...query, iMaxId: read(rows[0]).getId() })
      const older = await asking.then(
        readRows,
        ifRefused(() => undefined),
      )
      if (!older?.length) break
      rows = [...older, ...rows]
    }
    if (rows[0]) this.before.set(rows[0], before)
    return rows
  }

  /**
   * Puts a page that was read again in the place of what was there. If something is still missing before the newest one,
   * the older ones go: they come again when the member scrolls up.
   */
  protected override mergePage(query: Query, rows: object[]): void {
    const isNewest = !isSet(query.iMaxId)
    const last = getPlace(this.getJoined())
    const before = (rows[0] && this.before.get(rows[0])) ?? []
    const fresh = super.sortRows(this.createRecords(rows, this.items))
    if (!fresh.length) return
    const [start, end] = [getPlace(fresh[0]), getPlace(fresh.at(-1))]
    // What was asked for long ago may lie before all that is here.
    if (!(isNewest && end >= last) && !fresh.some(item => this.items.includes(item))) return
    const isTorn = isNewest && last < start
    const isGone = (item: T) =>
      this.isJoined(item) && (isNewest ? before.includes(item) : getPlace(item) < Number(query.iMaxId))
    const stays = (item: T) =>
      !fresh.includes(item) && (getPlace(item) > end ? !isGone(item) : getPlace(item) < start && !isTorn)
    const others = this.items.filter(stays)
    // Newer ones have pushed these on to the page before it.
    const isPushed = (item: T) => !this.thread.isShort && this.getPage(item) === query && getPlace(item) < start
    const next = markRaw({ ...query, iMaxId: fresh[0]!.getId() })
    for (const item of others.filter(isPushed)) this.pages.set(toRaw(item), next)
    this.setPage(fresh, query)
    this.items = this.sortRows([...others, ...fresh])
    if (isNewest) this.isBehind = others.some(item => !item.unsent && !this.isJoined(item) && !before.includes(item))
    if (isTorn && this.listData && !this.thread.isShort) {
      this.paging.next(this.listData, this.getInLoadOrder(), rows)
      this.canLoadMore = true
      this.restartPendingLoad()
    }
    this.growth++
  }

  /** Reads what has come since, where nothing else brings it. Answers whether that has worked. */
  async catchUp(): Promise<boolean> {
    const query = this.getBaseQuery()
    const page = await fetchPage(this.settings, query, { kind: 'poll' }).catch(() => undefined)
    if (!page) this.isBehind = true
    else if (this.isFirstLoad) {
      // The answer to the first question may be late, or never come.
      this.early = page.reply
      this.restartPendingLoad()
      await this.retry()
      this.early = undefined
    } else this.mergePage(this.getPage(this.getJoined()) ?? query, page.rows)
    return !!page
  }

  /** Answers whether it has worked. If not, the next try brings the same messages. */
  async loadNews(): Promise<boolean> {
    const { api, data } = this.thread.news!
    const last = this.getJoined()
    const iLastId = last?.getId()
    if (!isSet(iLastId)) return !this.isBehind || this.catchUp()
    const options = { method: 'get', kind: 'poll', busy: 'isLoadingNews' } as const
    const reply = await this.send(api, { iLastId, ...data }, options)
    const rows = readRows(reply)
    if (rows?.length) this.addNews(rows, last)
    return !!reply
  }

  /** Adds messages that have come by themselves. With `last`, they are all that was written after that one. */
  addNews(rows: object[], last?: T): void {
    const items = this.prepareItems(rows)
    const page = this.getPage(last)
    if (page) this.setPage(items, page)
    else this.isBehind ||= items.length > 0
    this.items = this.sortRows([...this.items, ...items])
    this.growth++
  }

  /** Answers whether the site has the message, even if another screen is open by then. */
  async post(sBody: string): Promise<boolean> {
    const { api, data } = this.thread.post!
    if (isEmpty(sBody)) {
      void $modal.alert(t('Please enter your comment'))
      return false
    }
    const reply = await this.send(api, { ...data, sBody }, { anew: true, toast: false })
    if (!reply) return false
    if (!this.closed) setTimeout(closeKeyboard, 100)
    const message = this.makeRecord(reply)
    const isTold = message.getId() && message.getBody()
    if (isTold) this.addNews([reply])
    // Nothing else brings it, or what others have written before it.
    if (!isTold || !this.thread.news) void this.catchUp()
    return true
  }
}
