import { reactive } from 'vue'
import { type Choice, readOptions } from '@/global/base/form/form-settings'
import { readInteger, readList, readRows } from '@/global/request/values'
import { BrowseController } from '@/global/base/list/browse-controller'
import { ListController } from '@/global/base/list/list-controller'
import type { Paging } from '@/global/base/list/paging'
import { Loader } from '@/global/base/load/loader'
import { t } from '@/global/language/language'
import { Article } from './article'

const LIMIT = 10

/** How the site knows the tabs, and what it orders their articles by. */
const newest = { owner_id: 'creation_date', order_direction: 'desc', enabled: 1 }
const tabs = {
  me: { featured: 1, order: 'featured', order_direction: 'ASC', sType: 'article_recommended', checkPage: 1 },
  new: { ...newest, sType: 'article_new', checkPage: 1 },
  popular: { order: 'view_count', sType: 'article_popular', checkPage: 1 },
  category: newest,
}
export type ArticleTab = keyof typeof tabs

/** Every field is there, or one of the last tab would go along with the next. */
const getQuery = (tab: ArticleTab, category: unknown, sSearch = '') => ({
  featured: undefined,
  owner_id: undefined,
  order: undefined,
  order_direction: undefined,
  enabled: undefined,
  draft: 0,
  search: 1,
  limit: LIMIT,
  page: 1,
  type: 'article',
  sSearch,
  iCategoryId: category,
  sType: undefined,
  checkPage: undefined,
  ...tabs[tab],
})

const readArticles = (reply: any) => readRows(reply.data ?? reply)

/** This request has other names for what an article says. A count of 0 isn't shown. */
const rename = ({ iId, sTitle, sFullPhotoUrl, sPhotoUrl, iTimeStamp, channelId, channelTitle, ...row }: any) => ({
  ...row,
  id: iId,
  title: sTitle,
  photo: sFullPhotoUrl || sPhotoUrl,
  timestamp: iTimeStamp,
  channel_id: channelId,
  channel_title: channelTitle,
  share_count: readInteger(row.share_count) || undefined,
  view_count: readInteger(row.view_count) || undefined,
})

const paging: Paging = {
  start: query => (query.page = 1),
  next: query => query.page++,
  isLast: reply => (readArticles(reply)?.length ?? 0) < LIMIT,
  hasPageNumbers: true,
}

/** All articles of the site, by tab, category and text. */
export class Articles extends BrowseController<ListController<Article>> {
  readonly shown: { tab: ArticleTab; category: unknown }
  private readonly loader = new Loader<unknown>('goal/getCategoryData', undefined, { isPart: true, quiet: true })

  constructor() {
    const shown = reactive({ tab: 'me' as ArticleTab, category: '' as unknown })
    const list = new ListController({
      itemModel: Article,
      apiService: 'goal/articleListFetch',
      query: getQuery('me', ''),
      getRows: reply => readArticles(reply)?.map(rename),
      paging,
      // Without a connection neither came: once the rows are there, this is asked for again.
      onLoadMoreEnd: () => void (this.loader.isLost && this.loader.load()),
    })
    super({
      title: 'Articles',
      list,
      search: {
        placeholder: 'Search Articles',
        start: { sSearch: '' },
        body: ({ sSearch }) => getQuery(shown.tab, shown.category, sSearch),
      },
    })
    this.shown = shown
  }

  get categories(): Choice[] {
    const categories = readList(this.loader.reply).map(({ iId, sTitle }) => ({ id: iId, title: sTitle }))
    return [{ value: '', label: t('Categories') }, ...readOptions(categories)]
  }

  /** The site recommends the same articles whatever one searches for. */
  show(tab: ArticleTab, category: unknown = ''): void {
    Object.assign(this.shown, { tab, category })
    if (tab === 'me') this.draft.sSearch = ''
    super.onSearch()
  }
  override onSearch(): void {
    if (this.draft.sSearch && this.shown.tab === 'me') this.shown.tab = 'new'
    super.onSearch()
  }
}
