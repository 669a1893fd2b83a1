import { removeFromBackStack, leaveDeletedPage } from '@/global/navigation/leave-deleted'
import { router } from '@/global/navigation/router'
import type { Reply } from '@/global/request/reply'
import { isSameItem } from '@/global/request/values'
import { itemOutdated, itemDeleted, keepItemsInSync } from '../item/item-events'
import { Loader, type LoaderSettings } from './loader'
import type { Model } from '../item/model'
import { onDestroyed } from '@/global/visit/while-open'

interface Settings extends Omit<LoaderSettings<any>, 'onReply' | 'replyNeeds'> {
  /** Sent along with the item's id. */
  data?: object
  /** The name of the id in the request, if not the item's `idAttribute`. */
  idName?: string
  /** Where to go after the item was deleted, such as "/app/groups/my". By default the app goes back. */
  afterDeletion?: `/app/${string}`
}

/**
 * Loads the item that an `ItemPage` shows, and closes the page when the item is deleted.
 *
 *     const loader = new ItemLoader(Group.from({ iGroupId }), 'group/detail', { data: { fields: 'id,title' } })
 */
export class ItemLoader<T extends Model = Model> extends Loader {
  readonly item: T

  constructor(item: T, api: string, { data, idName = item.idAttribute, afterDeletion, ...settings }: Settings = {}) {
    const onReply = (reply: Reply) => void item.replaceFields(reply)
    super(api, { [idName]: item.getId(), ...data }, { ...settings, replyNeeds: 'any field', onReply })
    this.item = item
    keepItemsInSync(() => [item])
    const { path } = router.currentRoute.value
    // An action on any item may also have changed this one, for example its number of photos, members or comments.
    onDestroyed(itemOutdated.add(() => void this.reloadIfOutdated()))
    onDestroyed(
      itemDeleted.add(deleted => {
        if (!isSameItem(deleted, item)) return void this.reloadIfOutdated()
        this.isDeleted = true
        // If the member has opened another screen meanwhile, that stays open, and only the way back to this page is removed.
        if (this.closed) removeFromBackStack(path)
        else leaveDeletedPage(afterDeletion)
      }),
    )
  }
}
