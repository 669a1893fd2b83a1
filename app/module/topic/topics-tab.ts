import { chatboxOutline } from 'ionicons/icons'
import type { Model } from '@/global/base/item/model'
import { type Count, type Flag, isSet } from '@/global/request/values'
import type { ItemTab } from '@/global/ui/page/item-tab.vue'
import { type TopicBoard, toBoardAddress } from './board'
import TopicList from './list/topic-list.vue'

interface Item extends Model {
  bCanCreateTopic?: Flag
  iTotalTopic?: Count
  /** The same in a listing. */
  iTotalTopics?: Count
}

/** The tab with the topics on the page of a group, a business page or a listing. `address` is that of the tab. */
export const getTopicsTab = (board: TopicBoard, item: Item, address: string): ItemTab => ({
  id: 'topics',
  label: 'Discussions',
  ...board.tab,
  address,
  icon: chatboxOutline,
  count: item.iTotalTopic ?? item.iTotalTopics,
  add: isSet(item.bCanCreateTopic) && toBoardAddress(board, 'newTopic', { iParentId: item.getId() }),
  addLabel: 'New Topic',
  component: TopicList,
  props: { board, iParentId: item.getId() },
})
