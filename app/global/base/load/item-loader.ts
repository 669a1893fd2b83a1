import { itemDeleted } from '../item/item-events'
import { Loader, type LoaderSettings } from './loader'
import type { Model } from '../item/model'
import { onGone } from '../while-open'

interface Settings extends Omit<LoaderSettings<any>, 'take'> {
  /** Asked for along with the item's id. */
  data?: object
  /** The request's own name for the item's id. */
  idName?: string
}

/**
 * The item that an `ItemPage` is about.
 *
 *     const loader = new ItemLoader(Group.from({ iGroupId }), 'group/detail', { data: { fields: 'id,title' } })
 */
export class ItemLoader<T extends Model = Model> extends Loader {
  readonly item: T

  constructor(item: T, api: string, { data, idName = item.idAttribute, ...settings }: Settings = {}) {
    super(api, { [idName]: item.getId(), ...data }, { ...settings, take: reply => void item.merge(reply) })
    this.item = item
    // It counts what belongs to it.
    onGone(itemDeleted.add(gone => void (gone.cacheKey() === item.cacheKey() || this.renew())))
  }
}
