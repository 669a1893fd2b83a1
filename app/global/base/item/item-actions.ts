import { Share } from '@capacitor/share'
import { toAddress } from '@/global/navigation/address'
import { t } from '@/global/language/language'
import { showKeyboard } from '@/global/device/state'
import { type Action, getShown, openModal } from '@/global/dialog/overlay'
import type { Reply } from '@/global/request/reply'
import type { SendOptions } from '@/global/request/send'
import { isEmpty } from '@/global/text/validator'
import { BaseController } from '../base-controller'
import type { FormSettings } from '../form/form-settings'
import { itemDeleted } from './item-events'
import type { Model } from './model'
import { like, toggle, type Toggle } from './toggle'
import { readList, whole } from './values'

/** What the site is asked to do with an item. */
export interface ItemRequest extends SendOptions {
  api: string
  /** Sent along with the item's id. */
  data?: object
  /** What is deleted isn't the item itself. */
  itemStays?: true
  /** What follows. */
  next?: (reply: Reply) => unknown
}

/** A row of an item's menu: a step of its own, or a request. */
export type ItemAction = Action | (Omit<Action, 'run'> & ItemRequest)

/**
 * The actions that every item offers, whether it is a row of a list or the subject of a screen.
 *
 *     const vm = new ItemActions(Video.from(reply))
 *     <button @click="vm.onItemShare">{{ t('Share') }}</button>
 */
export class ItemActions<T extends Model = Model> extends BaseController {
  item: T

  constructor(item: T) {
    super()
    this.item = item
  }

  protected get reference() {
    return { iItemId: this.item.getId(), sItemType: this.item.getType() }
  }

  /**
   * Has the site do something with the item, and takes over what it answers about it.
   *
   *     if (await this.change({ api: 'group/join', ask: 'Would you like to join this group?' })) …
   */
  async change({ api, data, itemStays, next, ask, keep, ...options }: ItemRequest): Promise<Reply | undefined> {
    const { item } = this
    let isDone = false
    const isDeletion = api.includes('delete') && !itemStays
    const sent = { [item.idAttribute]: item.getId(), ...data }
    const reply = await this.send(api, sent, {
      on: item,
      ask: ask && t(ask),
      keep: reply => {
        isDone = true
        if (keep) keep(reply)
        else item.merge(readList([reply.event_data, reply.result, reply.aItem])[0])
      },
      ...options,
    })
    if (reply) await next?.(reply)
    if (isDone && isDeletion) itemDeleted.emit(item)
    return reply
  }

  /**
   * Opens the item's menu. A list and the item's own page pick their rows from one table:
   *
   *     vm.openMenu([
   *       { text: 'Leave Event', api: 'event/leave', show: item.isMember() && !item.isOwner() },
   *       { text: 'Edit Event', run: vm.onEdit, show: item.isOwner() },
   *     ])
   */
  openMenu(rows: ItemAction[]): Promise<void> {
    return this.openSheet(rows.map(row => ({ ...row, run: () => this.runRow(row) })))
  }
  runRow(row: ItemAction): unknown {
    return 'run' in row ? row.run() : this.change(row)
  }

  /** What a button for the menu does. Without a row to show there is none, and no button. */
  getMenu(rows: ItemAction[]): (() => Promise<void>) | undefined {
    return getShown(rows).length ? () => this.openMenu(rows) : undefined
  }

  toggle(kind: Toggle<T>) {
    return toggle(this.item, kind, { isClosed: () => this.closed })
  }
  onItemLike() {
    return this.toggle(like)
  }

  /** Goes to the comment box on the screen, or to the item's own screen when there is none. */
  onItemComment(): void {
    const form = document.getElementById(`comment_${this.item.getType()}_${this.item.getId()}`)
    const box = form?.querySelector('textarea')
    if (!box) return this.goToPage(this.item.getUrl())
    box.focus()
    void showKeyboard()
  }

  /** A member or a group becomes the recipient; any other item is what the message is about. */
  get messageAddress(): string {
    return toAddress('messages', 'add', this.item.getType(), this.item.getId(), this.item.getTitle())
  }
  onItemSendMessage(): void {
    this.goToPage(this.messageAddress)
  }

  onItemReport(): Promise<void> {
    return openForm({
      heading: 'Report',
      button: 'Report',
      api: 'report/add',
      data: { sCategory: 'spam', sDescription: '', ...this.reference },
      fields: [
        {
          name: 'sCategory',
          label: 'Type',
          required: 'Report type can not be empty',
          options: [
            ['spam', 'Spam'],
            ['abuse', 'Abuse'],
            ['inappropriate', 'Inappropriate Content'],
            ['licensed', 'Licensed Material'],
            ['other', 'Other'],
          ],
        },
        {
          name: 'sDescription',
          label: 'Description',
          kind: 'long',
          bare: true,
          check: text => isEmpty(text) && 'Description can not be empty',
        },
      ],
    })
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
    return openForm(
      {
        heading: 'Share on your wall',
        button: 'Share',
        api: 'feed/share',
        data: { ...this.reference, sContent: '' },
        fields: [{ name: 'sContent', label: 'Write something', kind: 'long', bare: true }],
        keep: reply => {
          if (reply.message) this.item.iTotalShare = whole(this.item.iTotalShare) + 1
        },
      },
      'Close',
    )
  }
}

/** A few fields in a card over the screen. */
export const openForm = (settings: FormSettings, cancel?: string): Promise<void> =>
  openModal(() => import('@/global/ui/form/form-popup.vue'), { settings, cancel }, 'popup')
