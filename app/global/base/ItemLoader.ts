import { onScopeDispose } from 'vue'
import { useKept } from '@/global/navigation/kept'
import { onClose } from './Controller'
import { itemDeleted } from './item-deleted'
import { Loader, type LoaderSettings } from './Loader'
import type { Model } from './Model'

interface Settings extends Omit<LoaderSettings<any>, 'take' | 'isKnown'> {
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

  constructor(blank: T, api: string, { data, idName = blank.idAttribute, ...settings }: Settings = {}) {
    // On the way back to the page it's there at once.
    const item: T = useKept()?.get('item') ?? blank
    const take = (reply: object) => void item.merge(reply)
    super(api, { [idName]: blank.getId(), ...data }, { ...settings, isKnown: item !== blank, take })
    this.item = item
    // It counts what belongs to it.
    onClose(itemDeleted.add(gone => void (gone.cacheKey() === item.cacheKey() || this.renew())))
  }

  /** For each tab that is opened: the first one after something that the member has done reads the item again. */
  openTab(): void {
    const kept = useKept()
    onScopeDispose(() => kept?.set('item', this.isReady ? this.item : undefined), true)
    void this.renew()
  }
}
