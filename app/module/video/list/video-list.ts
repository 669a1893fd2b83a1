import { videocamOutline } from 'ionicons/icons'
import { ListController } from '@/global/base/list/list-controller'
import type { Id } from '@/global/request/values'
import { Video } from '../video'

interface VideoQuery {
  /** What they belong to: none, or all videos are listed. */
  iParentId?: Id
  sParentType?: string
  /** "my": just the member's own. */
  sView?: 'all' | 'my'
}

/**
 * The videos of the site, or of anything that has some, for a `VideoList`:
 *
 *     const videos = listVideos({ iParentId: business.getId(), sParentType: business.getType() })
 */
export const listVideos = ({ sView = 'all', ...parent }: VideoQuery): ListController<Video> =>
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
    empty: 'No videos found.',
    icon: videocamOutline,
  })
