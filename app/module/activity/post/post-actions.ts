import { itemDeleted } from '@/global/base/item/item-events'
import { type ItemAction, ItemController } from '@/global/base/item/item-controller'
import type { Toggle } from '@/global/base/item/toggle'
import { screenOutdated } from '@/global/request/changes'
import { isSet } from '@/global/request/values'
import { toAddress } from '@/global/navigation/address'
import { SITE_MESSAGE } from '@/global/request/send'
import { plainText } from '@/global/text/markup'
import type { Post } from './post'

/** Creates a toggle with a single request. It has no field for "on" or "off": the site changes one to the other. */
const createToggle = (api: string, flag: keyof Post): Toggle<Post> => ({
  on: api,
  off: api,
  flag,
  data: post => ({ iActionId: post.getId() }),
  options: { toast: SITE_MESSAGE },
})

const save = createToggle('feed/update_save_feed', 'bIsSaved')
const notify = createToggle('feed/update_notification', 'bEnabledNotification')
const allowComments = createToggle('feed/update_comment', 'bEnabledComment')
const lock = createToggle('feed/update_lock', 'bEnabledLock')

/** The actions of a post, in a list or on its own screen. */
export class PostActions extends ItemController<Post> {
  onItemSave() {
    return this.toggle(save)
  }

  override getActions(): ItemAction[] {
    const { item } = this
    const name = plainText(item.getPosterTitle())
    // For a post that isn't on anybody's wall, the address ends with an empty type and the id 0.
    const { type: wallType, id: wallId } = item.getThing('object')
    const editAddress = toAddress('feed', 'edit', item.getId(), wallType, wallId || 0)
    return [
      { text: 'Edit Feed', address: editAddress, show: item.canEdit() },
      {
        text: "I don't want to see this",
        run: () => this.hideFromFeed(item.getType(), item.getId()),
        show: item.bCanHide,
      },
      { text: 'Report Feed', run: this.onItemReport, show: !item.isOwner() },
      {
        text: ['Hide all from %s', name],
        run: () => this.hideFromFeed(item.getPosterType(), item.getPosterId()),
        show: item.bCanHideAll,
      },
      {
        text: item.isSaved() ? 'Remove From Saved Feeds' : 'Save Feed',
        run: this.onItemSave,
        show: item.canSave(),
      },
      {
        text: isSet(item.bEnabledNotification) ? 'Stop Notifications' : 'Get Notifications',
        run: () => this.toggle(notify),
        show: item.bCanEnableNotification,
      },
      {
        text: isSet(item.bEnabledComment) ? 'Disable Comments' : 'Enable Comments',
        run: () => this.toggle(allowComments),
        show: item.bCanEnableComment,
      },
      {
        text: isSet(item.bEnabledLock) ? 'Unlock Feed' : 'Lock Feed',
        run: () => this.toggle(lock),
        show: item.bCanEnableLock,
      },
      this.deletion({
        text: 'Delete Feed',
        api: 'feed/delete',
        ask: 'Are you sure you want to delete this post?',
        show: item.canDelete(),
      }),
    ]
  }

  /** Hides this post, or everything by its poster. */
  private async hideFromFeed(sItemType: string, iItemId: unknown): Promise<void> {
    const onSuccess = () => {
      itemDeleted.emit(this.item)
      // The site may now hide other posts as well.
      screenOutdated.emit()
    }
    await this.send('feed/hide', { sItemType, iItemId }, { record: this.item, onSuccess })
  }
}
