import { ListController } from '@/global/base/list/list-controller'
import type { Query } from '@/global/base/list/paging'
import { type Kind, kinds, type Tune } from './tune'

/** Makes a list of albums, songs or playlists. `TuneList` draws it. */
export const createTuneList = (kind: Kind, query: Query): ListController<Tune> =>
  new ListController<Tune>({
    apiService: kinds[kind].fetch,
    itemModel: kinds[kind].model,
    query,
    noMoreText: kinds[kind].texts.noMore,
    emptyText: kinds[kind].texts.empty,
    icon: kinds[kind].icon,
  })
