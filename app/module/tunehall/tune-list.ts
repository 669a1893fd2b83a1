import { ListController } from '@/global/base/list/list-controller'
import type { Query } from '@/global/base/list/paging'
import { type Kind, kinds, type Tune } from './tune'

/**
 * Albums, songs or playlists for a `TuneList`. Pages of other items give their own query, and some also their own
 * request.
 */
export const listTunes = (kind: Kind, getQueryData: () => Query, api = kinds[kind].fetch): ListController<Tune> =>
  new ListController<Tune>({
    apiService: api,
    itemModel: kinds[kind].model,
    getQueryData,
    noMoreText: `No more ${kind}s`,
  })
