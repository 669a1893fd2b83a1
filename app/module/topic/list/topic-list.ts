import { chatboxOutline } from 'ionicons/icons'
import { ListController } from '@/global/base/list/list-controller'
import type { TopicBoard } from '../board'
import { Topic } from '../topic'

/** Creates the list of a group's or forum's topics. `TopicList` draws it. */
export const createTopicList = (
  { apiPrefix, typePrefix, parentField, requests, query, noMoreText }: TopicBoard,
  iParentId: unknown,
) =>
  new ListController({
    apiService: `${apiPrefix}/${requests.topics}`,
    itemModel: Topic,
    getItemExtraData: () => ({ sModelType: `${typePrefix}_topic` }),
    query: { ...query, [parentField]: iParentId },
    noMoreText,
    emptyText: 'No topics found.',
    icon: chatboxOutline,
  })
