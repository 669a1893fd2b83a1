import { Share } from '@capacitor/share'
import { toAddress } from '@/global/navigation/address'
import { showKeyboard } from '@/global/device/state'
import { type Action, filterShown } from '@/global/dialog/overlay'
import { changeDone } from '@/global/request/changes'
import type { Reply } from '@/global/request/reply'
import type { SendOptions } from '@/global/request/send'
import { findUnsavedFormBelow } from '@/global/visit/find-unsaved-form'
import { BaseController } from '../base-controller'
import { itemOutdated, itemDeleted } from './item-events'
import { openReportForm, openWallShareForm } from './item-forms'
import type { Model } from './model'
import { dislike, like, toggle, type Toggle } from './toggle'

export interface ItemRequest extends SendOptions {
  api: string
  /** Sent along with the item's id. */
  data?: object
  /** The request deletes the item. `deletion` sets this. */
  deletes?: true
  /** Called after success. Unlike `onSuccess`, it isn't called if the member has left the screen. */
  next?: (reply: Reply) => unknown
}

/** A row of an item's menu: it leads to an address, sends a request, or runs a function. */
export type ItemAction = Omit<Action, 'run'> & ({ address: string } | ItemRequest | Pick<Action, 'run'>)

/** Some responses contain the new fields of the item, under one of these names. */
const findNewFields = ({ event_data, result, aItem }: Reply): object | undefined =>
  [event_data, result, aItem].find(fields => fields && typeof fields === 'object')

/**
 * The actions that the member can choose for an item, on its own page or in a list. Each package defines them in a table:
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
 * In a list, `new VideoActions(video).onItemSetting` opens the menu with these actions. On the video's own page,
 * `onPageSetting` does.
 */
export class ItemController<T extends Model = Model> extends BaseController {
  /**
   * `leave` is called when the item was deleted, or no longer belongs to the list that shows it, such as a former friend in
   * the list of friends. Lists remove deleted items even without it.
   */
  constructor(
    public item: T,
    protected readonly leave: () => unknown = () => {},
  ) {
    super()
  }

  /** `_isPage` is true on the item's own page, which may offer more than a row of a list. */
  getActions(_isPage?: boolean): ItemAction[] {
    return []
  }
  onItemSetting(): Promise<void> {
    return this.openMenu(this.getActions())
  }
  onPageSetting(): Promise<void> {
    return this.openMenu(this.getActions(true))
  }

  /** Returns the menu row that deletes the item. */
  protected deletion(row: Omit<Action, 'run'> & ItemRequest): ItemAction {
    return { deletes: true, toast: false, next: this.leave, destructive: true, ...row }
  }

  /**
   * Sends a request about the item, and updates the record with what the response says about it.
   *
   *     if (await this.changeItem({ api: 'group/join', ask: 'Would you like to join this group?' })) …
   */
  async changeItem({ api, data, deletes, next, ...options }: ItemRequest): Promise<Reply | undefined> {
    const { item } = this
    const sent = { [item.idAttribute]: item.getId(), ...data }
    const updateItem = (reply: Reply) => void item.merge(findNewFields(reply))
    const reply = await this.send(api, sent, { record: item, onSuccess: updateItem, ...options })
    if (!reply) return
    if (deletes) itemDeleted.emit(item)
    else itemOutdated.emit(item)
    // The screen may show another item by now, such as the next photo.
    if (!this.closed && item === this.item) await next?.(reply)
    return reply
  }

  openMenu(rows: ItemAction[]): Promise<void> {
    return this.openSheet(rows.map(row => ({ ...row, run: () => this.runAction(row) })))
  }
  runAction(row: ItemAction): unknown {
    if ('address' in row) return this.goToPage(row.address)
    return 'run' in row ? row.run() : this.changeItem(row)
  }

  /** Returns the click handler of the menu button, or undefined if the menu would be empty: then no button is drawn. */
  getMenuOpener(rows = this.getActions()): (() => Promise<void>) | undefined {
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

  /** The address of a new message: to the item if it's a member or a group, otherwise about the item. */
  get messageAddress(): string {
    const segments = ['messages', 'add', this.item.getType(), this.item.getId()]
    // If the item was renamed since an unfinished message was begun, that message has the old title in its address.
    return findUnsavedFormBelow(toAddress(...segments)) ?? toAddress(...segments, this.item.getTitle())
  }

  onItemReport(): Promise<void> {
    return openReportForm(this.item)
  }

  /** Opens a menu with the ways to share the item. */
  onItemShare(): Promise<void> {
    return this.openSheet([
      { text: 'Share on your wall', run: () => openWallShareForm(this.item) },
      { text: 'Share via social', run: this.shareOnSocial },
    ])
  }

  /** Opens the phone's own dialog for sharing. Some browsers have none. */
  async shareOnSocial(): Promise<void> {
    await Share.share({ url: this.item.getSocialShareUrl() }).catch(() => {})
  }
}

// `changeDone` passes the record of a successful change. If an `ItemController` has called `send` itself, that's the
// controller, and its item has changed.
changeDone.add(record => {
  if (record instanceof ItemController) itemOutdated.emit(record.item)
})
