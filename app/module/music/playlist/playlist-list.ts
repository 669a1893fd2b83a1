import { musicalNotesOutline } from 'ionicons/icons'
import { ListController } from '@/global/base/list/list-controller'
import type { Query } from '@/global/base/list/paging'
import { Playlist } from '../music'

/**
 * Makes a list of playlists, which the site calls albums. `PlaylistList` draws it. The page of an item with playlists of its
 * own, such as a business page, passes another request as `api`.
 */
export const createPlaylistList = (query: Query, api = 'album/fetch'): ListController<Playlist> =>
  new ListController({
    apiService: api,
    itemModel: Playlist,
    query,
    noMoreText: 'No more albums',
    emptyText: 'No albums found.',
    icon: musicalNotesOutline,
  })
