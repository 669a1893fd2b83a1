import type { FeedTables } from '@/module/activity/feed-tables'
import { groupBoard } from '@/module/topic/boards'
import { getBoardTables } from '@/module/topic/feed-tables'
import { toAddress } from '@/global/navigation/address'

/** The site has two group modules, so each kind of post has two types. */
const modules = ['group', 'advgroup']
const getPostTypes = (type: string) => modules.map(module => module + type)

const topics = getBoardTables(groupBoard, modules, {
  topic: '%1$s posted a %2$s in the group %3$s',
  reply: '%1$s replied to a %2$s in the group %3$s',
})

export default {
  headlines: [
    { types: getPostTypes('_create'), says: ['%s created a group', 'poster'] },
    { types: getPostTypes('_join'), says: ['%s joined the group %s', 'poster', 'item'] },
    { types: getPostTypes('_promote'), says: ['%s has been made an officer for the group %s', 'poster', 'item'] },
    ...topics.headlines,
  ],
  cards: [{ types: modules, url: ({ sModelType, iGroupId }) => toAddress(sModelType, iGroupId) }, ...topics.cards],
} satisfies FeedTables
