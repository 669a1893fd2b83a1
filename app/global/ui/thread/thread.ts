import { itemActed } from '@/global/base/item/item-events'
import { ListController } from '@/global/base/list/list-controller'
import type { ListSettings } from '@/global/base/list/list-settings'
import type { Query } from '@/global/base/list/paging'
import { type Id, isSet, readRows } from '@/global/base/item/values'
import { whileOpen } from '@/global/base/while-open'
import { closeKeyboard, device } from '@/global/device/state'
import { $modal } from '@/global/dialog/modal'
import { t } from '@/global/language/language'
import { isEmpty } from '@/global/text/validator'
import type { Message } from './message'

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
  page: Request
  /** Answers the messages after `iLastId`. It's asked every three seconds. */
  news?: Request
  /** Takes a new message as `sBody`, and answers its record. */
  post?: Request
  /** Settings that replace those of the list. */
  list?: Partial<ListSettings<T>>
}

const getPlace = (message?: Message) => message?.place ?? Number(message?.getId() ?? 0)

/**
 * A conversation: the newest message stands at the bottom. `ListView` draws it with a `MessageRow` for each.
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

  constructor(thread: ThreadSettings<T>) {
    const { api, data } = thread.page
    const markOldest = (query: Query, items: { getId: () => Id }[]) =>
      (query.iMaxId = items.findLast(item => item.getId())?.getId() ?? data.iMaxId)
    super({
      itemModel: thread.itemModel,
      apiService: api,
      method: 'post',
      query: data,
      paging: { start: () => {}, next: markOldest, afterRemoval: markOldest },
      goesUp: true,
      order: (a, b) => getPlace(a) - getPlace(b) || 0,
      // Others may have written meanwhile.
      cache: false,
      ...thread.list,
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

  /** If this fails, the next try brings the same messages. */
  async loadNews(): Promise<void> {
    const { api, data } = this.thread.news!
    // Not the member's own last message: others may have written something before it that hasn't come yet.
    const last = this.items.findLast(message => !message.isPosted) ?? this.items[0]
    const iLastId = last?.getId()
    if (!isSet(iLastId) || device.isInBackground) return
    const options = { method: 'get', isPoll: true, quiet: true, busy: 'isLoadingNews' } as const
    const rows = readRows(await this.send(api, { iLastId, ...data }, options))
    if (rows?.length) this.addNews(rows)
  }

  /** The `place` of a message after all others. */
  getEnd(): number {
    return getPlace(this.items.at(-1)) + 0.001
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
    const needs = ['id', 'iId', 'iActionId']
    const reply = await this.send(api, { ...data, sBody }, { toast: false, whenDone, needs })
    if (!reply) return isTaken
    setTimeout(closeKeyboard, 100)
    const isFirst = !this.items.length
    this.addNew([{ ...reply, isPosted: true }])
    if (isFirst && this.listData) this.listData.iMaxId = this.items[0]?.getId()
    // Nothing else brings what others have written before it.
    if (!this.thread.news) itemActed.emit(this.items.at(-1)!)
    return true
  }
}
