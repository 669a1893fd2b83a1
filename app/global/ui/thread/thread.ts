import { itemActed } from '@/global/base/item/item-events'
import { ListController } from '@/global/base/list/list-controller'
import { fetchPage } from '@/global/base/list/list-page'
import type { ListSettings } from '@/global/base/list/list-settings'
import { once, type Query } from '@/global/base/list/paging'
import type { Model } from '@/global/base/item/model'
import { isSet, readRows } from '@/global/request/values'
import { whileOpen } from '@/global/visit/while-open'
import { closeKeyboard, device } from '@/global/device/state'
import { $modal } from '@/global/dialog/modal'
import { t } from '@/global/language/language'
import { $http2, type HttpSettings } from '@/global/request/http2'
import { isEmpty } from '@/global/text/validator'
import type { Message } from './message'
import { readBack } from './read-back'

const PERIOD = 3000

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
  isShort?: true
  /** Answers the messages after `iLastId`. It's asked every three seconds. */
  news?: Request
  /** Takes a new message as `sBody`, and answers its record. */
  post?: Request
}

const getPlace = (message?: Message) => message?.place ?? Number(message?.getId() ?? 0)

/** The site has given it its place, and nothing is missing before it. */
const isWhole = (message: Message) => message.place === undefined && !message.isPosted

/**
 * A conversation: the newest message stands at the bottom. `ThreadList` draws it with a `MessageRow` for each.
 *
 *     const thread = new Thread({
 *       itemModel: DiscussionMessage,
 *       ownFlag: 'canEdit',
 *       page: { api: 'goal/discussionUserFetch', data: { iLimit: 10, iId, sType, sAction: 'more' } },
 *       news: { api: 'goal/discussionGetNew', data: { iId, sType } },
 *     })
 */
export class Thread<T extends Message = Message> extends ListController<T> {
  private readonly thread: ThreadSettings<T>
  /** The place of the last message that was here when the newest ones were last asked for. */
  private lastBefore = 0

  constructor(thread: ThreadSettings<T>) {
    const { data } = thread.page
    const markOldest = (query: Query, items: Model[]) => {
      const oldest = (items as T[]).findLast(item => item.getId() && item.place === undefined)
      if (oldest) query.iMaxId = oldest.getId()
    }
    super({
      itemModel: thread.itemModel,
      load: (query, settings) => this.loadPage(query, settings),
      query: data,
      paging: thread.isShort ? once : { start: () => {}, next: markOldest, afterRemoval: markOldest },
      goesUp: true,
      order: (a, b) => getPlace(a) - getPlace(b) || 0,
      // Others may have written meanwhile.
      cache: false,
    })
    this.thread = thread
    if (!thread.news) return
    // The timer starts late, to give the first page time to load.
    whileOpen(() => {
      let timer = setTimeout(() => (timer = setInterval(this.loadNews, PERIOD)), PERIOD)
      return () => clearInterval(timer)
    })
  }

  protected override makeRecord(row: Record<string, unknown>, extra?: object): T {
    const { ownFlag } = this.thread
    const message = super.makeRecord(row, extra)
    if (ownFlag) message.isMine = isSet(row[ownFlag])
    return message
  }

  /** The newest page reaches back to what is here: if nobody has looked for a while, it's longer than others. */
  private async loadPage(query: Query, settings: HttpSettings): Promise<unknown> {
    const { api, load, getRows } = this.thread.page
    const ask = async (query: Query) => {
      const reply = await (load?.(query, settings) ?? $http2.post(api, query, settings))
      return getRows?.(reply ?? {}) ?? reply
    }
    const first = await ask(query)
    const rows = readRows(first)
    if (!rows || isSet(query.iMaxId) || this.isFirstLoad) return first
    this.lastBefore = getPlace(this.items.findLast(isWhole))
    const read = (row: object) => this.makeRecord({ ...row })
    if (this.thread.isShort) return rows
    return readBack(
      rows,
      async row => readRows(await ask({ ...query, iMaxId: read(row).getId() })),
      row => getPlace(read(row)) <= this.lastBefore,
    )
  }

  /**
   * Puts a page that was read again in the place of what was there. If something is still missing before the newest one,
   * the older ones go: they come again when the member scrolls up.
   */
  protected override lay(query: Query, rows: object[]): undefined {
    const fresh = this.arrange(this.readRows(rows, this.items).filter(item => !this.isRemoved(item)))
    const isNewest = !isSet(query.iMaxId)
    if (!fresh.length || (!isNewest && !fresh.some(item => this.items.includes(item)))) return
    this.origins.note(fresh, query)
    const start = getPlace(fresh[0])
    const end = Math.max(getPlace(fresh.at(-1)), isNewest ? this.lastBefore : 0)
    const isTorn = isNewest && this.lastBefore < start
    const stays = (item: T) => !fresh.includes(item) && (getPlace(item) > end || (getPlace(item) < start && !isTorn))
    this.items = this.arrange([...this.items.filter(stays), ...fresh])
    if (isNewest) for (const message of fresh) message.isPosted = false
    if (isTorn && this.listData && !this.thread.isShort) {
      this.paging.next(this.listData, this.getLoaded(), rows)
      this.canLoadMore = true
    }
    this.growth++
  }

  /** Reads what has come since, where nothing else brings it. Answers whether that has worked. */
  async catchUp(): Promise<boolean> {
    const query = this.getStart()
    const page = await fetchPage(this.settings, query, { kind: 'poll' }).catch(() => undefined)
    if (page) this.lay(query, page.rows)
    return !!page
  }

  /** If this fails, the next try brings the same messages. */
  async loadNews(): Promise<void> {
    const { api, data } = this.thread.news!
    // Not the member's own last message: others may have written something before it that hasn't come yet.
    const last = this.items.findLast(message => !message.isPosted) ?? this.items[0]
    const iLastId = last?.getId()
    if (!isSet(iLastId) || device.isInBackground) return
    const options = { method: 'get', kind: 'poll', quiet: true, busy: 'isLoadingNews' } as const
    const rows = readRows(await this.send(api, { iLastId, ...data }, options))
    if (rows?.length) this.addNews(rows)
  }

  /** The `place` of a message after all others. */
  getEnd(): number {
    return getPlace(this.items.findLast(message => !message.isUnsent)) + 0.001
  }

  /** Adds messages that have come without the member asking for them. */
  addNews(rows: object[]): void {
    const keys = new Set(rows.map(row => this.makeRecord({ ...row }).cacheKey()))
    for (const message of this.items) if (keys.has(message.cacheKey())) message.isPosted = false
    this.addNew(rows)
  }

  /** Answers whether the site has the message, even if another screen is open by then. */
  async post(sBody: string): Promise<boolean> {
    const { api, data } = this.thread.post!
    if (isEmpty(sBody)) {
      void $modal.alert(t('Please enter your comment'))
      return false
    }
    let isTaken = false
    const whenDone = () => void (isTaken = true)
    const reply = await this.send(api, { ...data, sBody }, { toast: false, everyTap: true, whenDone })
    if (!reply) return isTaken
    setTimeout(closeKeyboard, 100)
    const message = this.makeRecord(reply)
    if (!message.getId() || !message.getBody()) {
      void this.renew()
      return true
    }
    const isFirst = !this.items.length
    this.addNew([{ ...reply, isPosted: true }])
    if (isFirst && this.listData) this.listData.iMaxId = this.items[0]?.getId()
    // Nothing else brings what others have written before it.
    if (!this.thread.news) itemActed.emit(this.items.at(-1)!)
    return true
  }
}
