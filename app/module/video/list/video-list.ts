import { videocamOutline } from 'ionicons/icons'
import { ListController } from '@/global/base/list/list-controller'
import type { Id } from '@/global/request/values'
import { Video } from '../video'

interface VideoQuery {
  /** The item that the videos belong to. Without it, all videos of the site are listed. */
  iParentId?: Id
  sParentType?: string
  /** "my" lists only the member's own videos. */
  sView?: 'all' | 'my'
}

/**
 * Makes a list of all videos, or of an item's videos. `VideoList` draws it.
 *
 *     const videos = createVideoList({ iParentId: business.getId(), sParentType: business.getType() })
 */
export const createVideoList = ({ sView = 'all', ...parent }: VideoQuery): ListController<Video> =>
  new ListController({
    itemModel: Video,
    apiService: 'video/fetch',
    query: {
      ...parent,
      sView,
      sSearch: '',
      iCategory: 0,
      iLimit: 20,
      sOrder: 'creation_date',
    },
    noMoreText: 'No more videos',
    emptyText: 'No videos found.',
    icon: videocamOutline,
  })
