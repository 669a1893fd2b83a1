import { ListController } from '@/global/base/list/list-controller'
import type { Query } from '@/global/base/list/paging'
import { Playlist } from '../music'

/** Playlists for a `PlaylistList`. Whatever else has some brings its own query and request. */
export const listPlaylists = (getQueryData: () => Query, apiService = 'album/fetch'): ListController<Playlist> =>
  new ListController({ apiService, itemModel: Playlist, getQueryData, noMoreText: 'No more albums' })
