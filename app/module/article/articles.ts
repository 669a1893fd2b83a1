import { reactive } from 'vue'
import { type Choice, readOptions } from '@/global/base/form/form-settings'
import { readInteger, readList, tryReadList } from '@/global/request/values'
import { BrowseController } from '@/global/base/list/browse-controller'
import { ListController } from '@/global/base/list/list-controller'
import type { Paging } from '@/global/base/list/paging'
import { Loader } from '@/global/base/load/loader'
import { t } from '@/global/language/language'
import { Article } from './article'

const LIMIT = 10

/** For these articles, the site expects the order in the field `owner_id`. */
const newest = { owner_id: 'creation_date', order_direction: 'desc', enabled: 1 }
/** What each tab adds to the query: the site's name for the tab, and the order of the articles. */
const tabs = {
  me: { featured: 1, order: 'featured', order_direction: 'ASC', sType: 'article_recommended', checkPage: 1 },
  new: { ...newest, sType: 'article_new', checkPage: 1 },
  popular: { order: 'view_count', sType: 'article_popular', checkPage: 1 },
  category: newest,
}
export type ArticleTab = keyof typeof tabs

/**
 * Every field is named, even if it's undefined. The list merges this into the query that it began with, so a missing
 * field would keep the value of the tab "For You".
 */
const getArticleQuery = (tab: ArticleTab, category: unknown, sSearch = '') => ({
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

const readArticles = (reply: any) => tryReadList(reply.data ?? reply)

/** Renames the fields of `goal/articleListFetch` to those of `Article`. A count of 0 is left out, so it isn't shown. */
const toArticleRow = ({ iId, sTitle, sFullPhotoUrl, sPhotoUrl, iTimeStamp, channelId, channelTitle, ...row }: any) => ({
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

/** The screen "Articles": all articles of the site, by tab, category and search text. */
export class Articles extends BrowseController<ListController<Article>> {
  readonly shown: { tab: ArticleTab; category: unknown }
  private readonly loader = new Loader<unknown>('goal/getCategoryData', undefined, { isPart: true, quiet: true })

  constructor() {
    const shown = reactive({ tab: 'me' as ArticleTab, category: '' as unknown })
    const list = new ListController({
      itemModel: Article,
      apiService: 'goal/articleListFetch',
      query: getArticleQuery('me', ''),
      getRows: reply => readArticles(reply)?.map(toArticleRow),
      paging,
      // If the categories have failed to load, they are requested again once a page of articles has arrived, because
      // then there is a connection again.
      onLoadMoreEnd: () => {
        if (this.loader.hasLoadFailed) void this.loader.load()
      },
    })
    super({
      title: 'Articles',
      list,
      search: {
        placeholder: 'Search Articles',
        start: { sSearch: '' },
        body: ({ sSearch }) => getArticleQuery(shown.tab, shown.category, sSearch),
      },
    })
    this.shown = shown
  }

  get categoryFilterChoices(): Choice[] {
    const categories = readList(this.loader.reply).map(({ iId, sTitle }) => ({ id: iId, title: sTitle }))
    return [{ value: '', label: t('Categories') }, ...readOptions(categories)]
  }

  /** Opens a tab or a category. The site ignores the search text on "For You" (`me`), so that tab clears it. */
  showTab(tab: ArticleTab, category: unknown = ''): void {
    Object.assign(this.shown, { tab, category })
    if (tab === 'me') this.draft.sSearch = ''
    super.onSearch()
  }
  /** Searching on "For You" opens "New", because "For You" ignores the search text. */
  override onSearch(): void {
    if (this.draft.sSearch && this.shown.tab === 'me') this.shown.tab = 'new'
    super.onSearch()
  }
}
