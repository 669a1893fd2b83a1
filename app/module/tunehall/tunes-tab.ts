import { defineAsyncComponent } from 'vue'
import { discOutline, musicalNoteOutline } from 'ionicons/icons'
import type { Model } from '@/global/base/item/model'
import type { Query } from '@/global/base/list/paging'
import type { Count } from '@/global/request/values'
import type { ItemTab } from '@/global/ui/page/item-tab.vue'

const TunesTab = defineAsyncComponent(() => import('./tunes-tab.vue'))

/** The settings of a tab that lists an item's songs or albums on the item's page. `query` finds them. */
export const getTunesTab = (kind: 'album' | 'song', count: Count, query: Query) => ({
  icon: kind === 'album' ? discOutline : musicalNoteOutline,
  count,
  component: TunesTab,
  props: { kind, query },
})

/** An item with music of its own. */
interface Host extends Model {
  iTotalVMSong?: Count
  iTotalVMAlbum?: Count
}

/**
 * The tabs with the Tunehall songs and albums of a group, a business page and so on:
 *
 *     ...getTunehallTabs(group, 'group', kind => toAddress('group_vtmusic', iGroupId, kind), isShown)
 */
export function getTunehallTabs(
  item: Host,
  sParentType: string,
  getAddress: (kind: 'song' | 'album') => string,
  show: unknown,
): ItemTab[] {
  const query = { iParentId: item.getId(), sParentType, sView: '', iLimit: 10 }
  return [
    { kind: 'song', label: 'Tunehall Songs', count: item.iTotalVMSong } as const,
    { kind: 'album', label: 'Tunehall Albums', count: item.iTotalVMAlbum } as const,
  ].map(({ kind, label, count }) => ({
    id: kind,
    label,
    address: getAddress(kind),
    show,
    ...getTunesTab(kind, count, query),
  }))
}
