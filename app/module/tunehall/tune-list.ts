import { ListController } from '@/global/base/list/list-controller'
import type { Query } from '@/global/base/list/paging'
import { type Kind, kinds, type Tune } from './tune'

/** Albums, songs or playlists for a `TuneList`. Whatever else has some brings its own query, and maybe its own request. */
export const listTunes = (kind: Kind, getQueryData: () => Query, api = kinds[kind].fetch): ListController<Tune> =>
  new ListController<Tune>({ api, itemModel: kinds[kind].model, getQueryData, noMoreText: `No more ${kind}s` })
