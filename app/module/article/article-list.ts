import { ListController } from '@/global/base/list/list-controller'
import type { Query } from '@/global/base/list/paging'
import { Article } from './article'

/** "goal/insightSearch" finds articles, "goal/insightFetch" those that somebody has saved or written. */
export const listArticles = (
  api: 'goal/insightSearch' | 'goal/insightFetch',
  query: Query,
  onLoadMoreEnd?: () => void,
) =>
  new ListController({
    apiService: api,
    itemModel: Article,
    query: { iLimit: 20, sSearch: '', ...query },
    onLoadMoreEnd,
  })
