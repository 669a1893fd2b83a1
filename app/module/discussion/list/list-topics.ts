import { ListController } from '@/global/base/ListController'
import type { Board } from '../board'
import { Topic } from '../topic/topic'

/** The topics of a group, a forum and so on, for a `TopicList`. */
export const listTopics = ({ prefix, type, parent, requests, query, noMoreText }: Board, iParentId: unknown) =>
  new ListController({
    apiService: `${prefix}/${requests.topics}`,
    itemModel: Topic,
    getItemExtraData: () => ({ sModelType: `${type}_topic` }),
    getQueryData: () => ({ ...query, [parent]: iParentId }),
    noMoreText,
  })
