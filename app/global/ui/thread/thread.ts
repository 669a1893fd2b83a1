import { ListController } from '@/global/base/list/list-controller'
import type { ListSettings } from '@/global/base/list/list-settings'
import { singlePage, type Query } from '@/global/base/list/paging'
import type { Model } from '@/global/base/item/model'
import { getDataVersion } from '@/global/request/changes'
import { isSet, tryReadList } from '@/global/request/values'
import { repeat } from '@/global/visit/repeat'
import { closeKeyboard } from '@/global/device/state'
import { $modal } from '@/global/dialog/modal'
import { t } from '@/global/language/language'
import { isEmpty } from '@/global/text/validator'
import type { Message } from './message'

interface ThreadRequest {
  api: string
  data: Query
}

/** How one kind of thread differs from another. */
interface ThreadSettings<T extends Message> {
  itemModel: new () => T
  /** The field that the site sets for the member's own messages, if these can't be told by the sender's id. */
  ownFlag?: string
  /** The request for a page: the newest messages, or with `iMaxId` those before the message with that id. */
  page: { api: string; data: Query | (() => Query) } & Pick<ListSettings<T>, 'load' | 'getRows'>
  /** The site sends only the newest page, so older messages can't be loaded. */
  isShort?: boolean
  /** The request for all messages after `iLastId`. It's sent every three seconds. */
  news?: ThreadRequest
  /** The request that adds a message. It gets the text as `sBody`, and returns the new record. */
  post?: ThreadRequest
}

/** Messages are sorted by their `place` or else by their id. Without a message it's 0, so that any message counts as later. */
const getSortKey = (message?: Message) => message?.place ?? Number(message?.getId() ?? 0)

/** Makes the query ask for the messages before the oldest one. `messages` begin with the newest one. */
function askForOlderPage(query: Query, messages: Model[]): void {
  // The site doesn't know the id of a row with a `place`, such as a separator.
  const oldest = (messages as Message[]).findLast(message => message.getId() && message.place === undefined)
  if (oldest) query.iMaxId = oldest.getId()
}

/**
 * A conversation. It `goesUp`: the newest message is the last one, and older ones load at the top. `ThreadList` draws it.
 *
 *     const thread = new Thread({
 *       itemModel: DiscussionMessage,
 *       ownFlag: 'canEdit',
 *       page: { api: 'goal/discussionUserFetch', data: { iLimit: 10, iId, sType, sAction: 'more' } },
 *       news: { api: 'goal/discussionGetNew', data: { iId, sType } },
 *     })
 *
 * New messages are shown at once, although others may be missing before them until the site has listed them.
 */
export class Thread<T extends Message = Message> extends ListController<T> {
  private readonly thread: ThreadSettings<T>

  constructor(thread: ThreadSettings<T>) {
    const { api, data, load, getRows } = thread.page
    super({
      itemModel: thread.itemModel,
      apiService: api,
      method: 'post',
      load,
      // If there is no list, the response itself is returned, which counts as a failure. Undefined would be an empty page.
      getRows: reply => getRows?.(reply) ?? reply,
      query: data,
      paging: thread.isShort ? singlePage : { start: () => {}, next: askForOlderPage, afterRemoval: askForOlderPage },
      goesUp: true,
      compare: (a, b) => getSortKey(a) - getSortKey(b),
      // A cached page might lack what others have written meanwhile.
      cache: false,
    })
    this.thread = thread
    if (thread.news) repeat(3000, this.loadNewMessages)
  }

  protected override makeRecord(row: Record<string, unknown>, extra?: object): T {
    const { ownFlag } = this.thread
    const message = super.makeRecord(row, extra)
    if (ownFlag) message.isMine = isSet(row[ownFlag])
    return message
  }

  /**
   * Stays true for a deleted message even after the list was reloaded, unlike in other lists. Otherwise a late response to
   * a request from before the deletion could bring the message back.
   */
  protected override isRemoved(message: Model): boolean {
    return this.removedKeys.has(message.cacheKey())
  }

  /**
   * Also drops messages that are older than all loaded pages, because some may be missing after them. They load again with
   * their own page.
   */
  protected override sortRows(items: T[]): T[] {
    const sorted = super.sortRows(items)
    const firstListed = sorted.findIndex(this.isListed)
    return sorted.slice(Math.max(firstListed, 0))
  }

  /** Without a change, only new messages must be loaded. */
  protected override findLastNeeded(): number {
    return this.autoReload.isOutdated || !this.items.length ? super.findLastNeeded() : 0
  }

  /**
   * Keeps the messages before the loaded ones, unless others may be missing in between. Also keeps those that were written
   * since the request. All others that the response lacks were deleted.
   */
  protected override replaceItems(loaded: T[], itemsAtRequest: T[]): void {
    const hasOlder = this.canLoadMore || this.thread.isShort
    const messages = hasOlder ? this.addRowsBelow(loaded) : loaded
    const newest = Math.max(...messages.map(getSortKey), 0)
    const isNewSinceRequest = (item: T) => !this.isListed(item) || !itemsAtRequest.includes(item)
    const newMessages = this.items.filter(item => getSortKey(item) > newest && isNewSinceRequest(item))
    this.markListed(messages)
    this.items = this.sortRows([...messages, ...newMessages])
    this.growth++
    this.adaptNextQuery()
  }

  /** Reloads the list, because it may lack new messages. Returns false if that has failed. */
  reloadNewestPage(): Promise<boolean> {
    return this.reload(getDataVersion(), { kind: 'background' })
  }

  /** Loads all messages after the last one. Returns false if that has failed. The next call then loads the same ones. */
  async loadNewMessages(): Promise<boolean> {
    const { api, data } = this.thread.news!
    const iLastId = this.items.findLast(this.isListed)?.getId()
    // Without a last message, the site can't be asked for later ones. But others may have written meanwhile, so the list reloads.
    if (!isSet(iLastId)) return this.isFirstLoad || this.reloadNewestPage()
    // The `busyField` keeps the same request from being sent again while it's pending.
    const options = { method: 'get', kind: 'background', busyField: 'isLoadingNews' } as const
    const reply = await this.send(api, { iLastId, ...data }, options)
    const rows = tryReadList(reply)
    if (rows?.length) this.appendPageRows(rows)
    return !!reply
  }

  /** Adds new messages, although others may be missing before them. */
  addNewMessages(rows: object[]): void {
    this.items = this.sortRows([...this.items, ...this.prepareItems(rows)])
    this.growth++
  }

  /** Sends a message, or shows an alert if it's empty. Returns true if the site has accepted the message. */
  async postMessage(sBody: string): Promise<boolean> {
    const { api, data } = this.thread.post!
    if (isEmpty(sBody)) {
      void $modal.alert(t('Please enter your comment'))
      return false
    }
    // `evenIfPending`, because the member may write the same text twice.
    const reply = await this.send(api, { ...data, sBody }, { evenIfPending: true, toast: false })
    if (!reply) return false
    if (!this.closed) setTimeout(closeKeyboard, 100)
    const message = this.makeRecord(reply)
    const isComplete = message.getId() && message.getBody()
    if (isComplete) this.addNewMessages([reply])
    // Reloads the list if the response lacks the message. Without a `news` request, the list may also lack what others wrote
    // before it.
    if (!isComplete || !this.thread.news) void this.reloadIfOutdated()
    return true
  }
}
