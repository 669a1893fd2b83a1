import { Share } from '@capacitor/share'
import { toAddress } from '@/global/navigation/address'
import { t } from '@/global/language/language'
import { showKeyboard } from '@/global/device/state'
import { type Action, getShown, openModal } from '@/global/dialog/overlay'
import type { Reply } from '@/global/request/reply'
import type { SendOptions } from '@/global/request/send'
import { isEmpty } from '@/global/text/validator'
import { Controller } from '../controller'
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

/** A row of an item's menu: it leads somewhere, has the site do something, or takes a step of its own. */
export type ItemAction = Omit<Action, 'run'> & ({ address: string } | ItemRequest | Pick<Action, 'run'>)

/**
 * What can be done with an item, whether it is a row of a list or the subject of a screen. Each package has a table of it:
 *
 *     export class VideoActions extends ItemActions<Video> {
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
 * A list opens it with `new VideoActions(video).onItemSetting`, the video's page with
 * `new VideoActions(video, leaveDeleted).onPageSetting`.
 */
export class ItemActions<T extends Model = Model> extends Controller {
  /** `leave` runs once the item has no place any more where it's shown. What is deleted leaves lists by itself. */
  constructor(
    public item: T,
    protected readonly leave: () => unknown = () => {},
  ) {
    super()
  }

  /** The rows of its menu. Its own page may have others than a list. */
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
    return { toast: false as const, next: this.leave, destructive: true, ...row }
  }

  protected get reference() {
    return { iItemId: this.item.getId(), sItemType: this.item.getType() }
  }

  /**
   * Has the site do something with the item, and takes over what it answers about it.
   *
   *     if (await this.change({ api: 'group/join', ask: 'Would you like to join this group?' })) …
   */
  async change({ api, data, itemStays, next, ask, whenDone, ...options }: ItemRequest): Promise<Reply | undefined> {
    const { item } = this
    let isDone = false
    const isDeletion = api.includes('delete') && !itemStays
    const sent = { [item.idAttribute]: item.getId(), ...data }
    const reply = await this.send(api, sent, {
      on: item,
      ask: ask && t(ask),
      whenDone: reply => {
        isDone = true
        if (whenDone) whenDone(reply)
        else item.merge(readList([reply.event_data, reply.result, reply.aItem])[0])
      },
      ...options,
    })
    if (reply) await next?.(reply)
    if (isDone && isDeletion) itemDeleted.emit(item)
    return reply
  }

  openMenu(rows: ItemAction[]): Promise<void> {
    return this.openSheet(rows.map(row => ({ ...row, run: () => this.runRow(row) })))
  }
  runRow(row: ItemAction): unknown {
    if ('address' in row) return this.goToPage(row.address)
    return 'run' in row ? row.run() : this.change(row)
  }

  /** What a button for the menu does. Without a row to show there is none, and no button. */
  getMenu(rows = this.getActions()): (() => Promise<void>) | undefined {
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
        whenDone: reply => {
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
