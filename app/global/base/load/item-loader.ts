import { removeFromHistory, leaveDeletedFor } from '@/global/navigation/leave-deleted'
import { router } from '@/global/navigation/router'
import { isSameItem, itemOutdated, itemDeleted, followChanges } from '../item/item-events'
import { Loader, type LoaderSettings } from './loader'
import type { Model } from '../item/model'
import { onGone } from '@/global/visit/while-open'

interface Settings extends Omit<LoaderSettings<any>, 'take'> {
  /** What is sent along with the item's id. */
  data?: object
  /** The request's name for that id, if not the item's own. */
  idName?: string
  /** Where the page leads once the item is deleted, if not back: "/app/groups/my". */
  list?: string
}

/**
 * The item that an `ItemPage` is about.
 *
 *     const loader = new ItemLoader(Group.from({ iGroupId }), 'group/detail', { data: { fields: 'id,title' } })
 */
export class ItemLoader<T extends Model = Model> extends Loader {
  readonly item: T

  constructor(item: T, api: string, { data, idName = item.idAttribute, list, ...settings }: Settings = {}) {
    super(api, { [idName]: item.getId(), ...data }, { needs: true, ...settings, take: reply => void item.renew(reply) })
    this.item = item
    followChanges(() => [item])
    const { path } = router.currentRoute.value
    // The item may show how many photos, members, comments and so on it has.
    onGone(itemOutdated.add(() => void this.renew()))
    onGone(
      itemDeleted.add(deleted => {
        if (!isSameItem(deleted, item)) return void this.renew()
        this.isDeleted = true
        // The member may have gone on before the site has answered.
        if (this.closed) removeFromHistory(path)
        else leaveDeletedFor(list)
      }),
    )
  }
}
