import { albumsOutline } from 'ionicons/icons'
import { ListController } from '@/global/base/list/list-controller'
import type { Query } from '@/global/base/list/paging'
import { Album } from './album'

/** Makes the list of the albums that match a query. `AlbumList` draws it. */
export const createAlbumList = (query: Query): ListController<Album> =>
  new ListController({
    itemModel: Album,
    apiService: 'photo/filter_album',
    query,
    noMoreText: 'No more albums',
    emptyText: 'No albums found',
    icon: albumsOutline,
  })
