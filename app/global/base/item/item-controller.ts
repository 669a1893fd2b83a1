import { Share } from '@capacitor/share'
import { toAddress } from '@/global/navigation/address'
import { showKeyboard } from '@/global/device/state'
import { type Action, filterShown } from '@/global/dialog/overlay'
import { changeDone } from '@/global/request/changes'
import type { Reply } from '@/global/request/reply'
import type { SendOptions } from '@/global/request/send'
import { BaseController } from '../base-controller'
import { itemOutdated, itemDeleted } from './item-events'
import { reportItem, shareItemOnWall } from './item-forms'
import type { Model } from './model'
import { dislike, like, toggle, type Toggle } from './toggle'
import { readList } from '@/global/request/values'

/** Something that the site does with an item. */
export interface ItemRequest extends SendOptions {
  api: string
  /** Sent along with the item's id. */
  data?: object
  /** The item is gone afterwards. `deletion` says so. */
  deletes?: true
  /** Runs after a good reply, as long as the screen is open. */
  next?: (reply: Reply) => unknown
}

/** A row of an item's menu: it leads to an address, sends a request, or runs a function. */
export type ItemAction = Omit<Action, 'run'> & ({ address: string } | ItemRequest | Pick<Action, 'run'>)

/** Some requests answer the item's new fields, under one of these names. */
const findItem = ({ event_data, result, aItem }: Reply) => readList([event_data, result, aItem])[0]

/**
 * What the member can do with an item, on its own screen or in a list. Each package has a table of it:
 *
 *     export class VideoActions extends ItemController<Video> {
 *       override getActions(): ItemAction[] {
 *         const { item } = this
 *         return [
 *           { text: 'Share', run: this.onItemShare },
 *           { text: 'Edit', address: toAddress('videos', 'edit', item.getId()), show: item.canEdit() },
 *           this.deletion({ text: 'Delete', api: 'video/delete', ask: 'Delete this video?', show: item.canDelete() }),
 *         ]
 *       }
 *     }
 *
 * A list opens it with `new VideoActions(video).onItemSetting`, the video's page with `onPageSetting`.
 */
export class ItemController<T extends Model = Model> extends BaseController {
  /**
   * `leave` is for what holds only some items, such as a list of friends: it runs when this one no longer belongs there.
   * What is deleted leaves all lists by itself, and its own page closes.
   */
  constructor(
    public item: T,
    protected readonly leave: () => unknown = () => {},
  ) {
    super()
  }

  getActions(_isPage?: boolean): ItemAction[] {
    return []
  }
  onItemSetting(): Promise<void> {
    return this.openMenu(this.getActions())
  }
  onPageSetting(): Promise<void> {
    return this.openMenu(this.getActions(true))
  }

  /** The row that deletes the item. */
  protected deletion(row: Omit<Action, 'run'> & ItemRequest) {
    return { deletes: true as const, toast: false as const, next: this.leave, destructive: true, ...row }
  }

  /**
   * Has the site do something with the item, and lays what it answers about the item over the record.
   *
   *     if (await this.change({ api: 'group/join', ask: 'Would you like to join this group?' })) …
   */
  async change({ api, data, deletes, next, ask, whenDone, ...options }: ItemRequest): Promise<Reply | undefined> {
    const { item } = this
    const sent = { [item.idAttribute]: item.getId(), ...data }
    const reply = await this.send(api, sent, {
      on: item,
      ask,
      whenDone: whenDone ?? (reply => void item.merge(findItem(reply))),
      ...options,
    })
    if (reply) (deletes ? itemDeleted : itemOutdated).emit(item)
    // The member may be looking at another one by now, such as the next photo.
    if (reply && !this.closed && item === this.item) await next?.(reply)
    return reply
  }

  openMenu(rows: ItemAction[]): Promise<void> {
    return this.openSheet(rows.map(row => ({ ...row, run: () => this.runRow(row) })))
  }
  runRow(row: ItemAction): unknown {
    if ('address' in row) return this.goToPage(row.address)
    return 'run' in row ? row.run() : this.change(row)
  }

  /**
   * For a button that opens the menu. Answers nothing if the menu would have no rows: then there is no button either.
   */
  getMenu(rows = this.getActions()): (() => Promise<void>) | undefined {
    return filterShown(rows).length ? () => this.openMenu(rows) : undefined
  }

  toggle(kind: Toggle<T>) {
    return toggle(this.item, kind)
  }
  onItemLike() {
    return this.toggle(like)
  }
  onItemDislike() {
    return this.toggle(dislike)
  }

  /** Goes to the comment box on the screen, or to the item's own screen when there is none. */
  onItemComment(): void {
    const form = document.getElementById(`comment_${this.item.getType()}_${this.item.getId()}`)
    const box = form?.querySelector('textarea')
    if (!box) return this.goToPage(this.item.getUrl())
    box.focus()
    void showKeyboard()
  }

  /** Opens a new message: to the item if it's a member or a group, else about it. */
  get messageAddress(): string {
    return toAddress('messages', 'add', this.item.getType(), this.item.getId(), this.item.getTitle())
  }

  onItemReport(): Promise<void> {
    return reportItem(this.item)
  }

  onItemShare(): Promise<void> {
    return this.openSheet([
      { text: 'Share on your wall', run: this.shareOnWall },
      { text: 'Share via social', run: this.shareOnSocial, show: this.item.hasSocialShareUrl() },
    ])
  }

  /** Opens what the phone shares with. A browser may have nothing of the kind. */
  async shareOnSocial(): Promise<void> {
    await Share.share({ url: this.item.getSocialShareUrl() }).catch(() => {})
  }

  protected shareOnWall(): Promise<void> {
    return shareItemOnWall(this.item)
  }
}

// Lists that have the item read it again, whatever was sent.
changeDone.add(by => void (by instanceof ItemController && itemOutdated.emit(by.item)))
