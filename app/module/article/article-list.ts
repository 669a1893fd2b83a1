import { ListController } from '@/global/base/list/list-controller'
import type { Query } from '@/global/base/list/paging'
import { Article } from './article'

/**
 * Creates a list of articles. "goal/insightSearch" searches all of them. "goal/insightFetch" returns those that the member has
 * saved (with `iSaved` in the query) or that somebody has written (with `iUserDetail` and their `iUserId`).
 */
export const createArticleList = (api: 'goal/insightSearch' | 'goal/insightFetch', query: Query) =>
  new ListController({
    apiService: api,
    itemModel: Article,
    query: { iLimit: 20, sSearch: '', ...query },
  })
