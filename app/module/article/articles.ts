import { type Choice, readOptions } from '@/global/base/form/form-settings'
import { readInteger, readList, tryReadList } from '@/global/request/values'
import { BrowseController } from '@/global/base/list/browse-controller'
import { ListController } from '@/global/base/list/list-controller'
import { byPageNumber, type Paging } from '@/global/base/list/paging'
import { Loader } from '@/global/base/load/loader'
import { t } from '@/global/language/language'
import { Article } from './article'

const LIMIT = 10

/** `me` is the tab "For You". */
export type ArticleTab = 'me' | 'new' | 'popular' | 'category'

/** `owner_id` looks like a mistake for `order`, but the site expects exactly these fields. */
const newestFirst = { owner_id: 'creation_date', order_direction: 'desc', enabled: 1 }
const orders: Record<ArticleTab, object> = {
  me: { featured: 1, order: 'featured', order_direction: 'ASC' },
  new: newestFirst,
  popular: { order: 'view_count' },
  category: newestFirst,
}
/** The site's names for the tabs. A category has none, and undefined fields aren't sent. */
const tabTypes = { me: 'article_recommended', new: 'article_new', popular: 'article_popular', category: undefined }

/** The site expects all of these fields, even those that never change. */
const getArticleQuery = (tab: ArticleTab, category: unknown) => ({
  ...orders[tab],
  draft: 0,
  search: 1,
  limit: LIMIT,
  page: 1,
  type: 'article',
  sSearch: '',
  iCategoryId: category,
  sType: tabTypes[tab],
  checkPage: tab === 'category' ? undefined : 1,
})

/** With `checkPage`, the articles are in the field `data`. Without it, the reply itself is the list. */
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
  ...byPageNumber('page'),
  isLast: reply => (readArticles(reply)?.length ?? 0) < LIMIT,
}

/** The screen "Articles": all articles of the site, by tab, category and search text. */
export class Articles extends BrowseController<ListController<Article>> {
  readonly shown = { tab: 'me' as ArticleTab, category: '' as unknown }
  private readonly categories = new Loader<unknown>('goal/getCategoryData', undefined, {
    staysOnRefusal: true,
    quiet: true,
  })

  constructor() {
    const list = new ListController({
      itemModel: Article,
      apiService: 'goal/articleListFetch',
      query: () => getArticleQuery(this.shown.tab, this.shown.category),
      getRows: reply => readArticles(reply)?.map(toArticleRow),
      paging,
    })
    super({
      title: 'Articles',
      list,
      search: { placeholder: 'Search Articles', start: { sSearch: '' } },
    })
  }

  get categoryFilterChoices(): Choice[] {
    const categories = readList(this.categories.reply).map(({ iId, sTitle }) => ({ id: iId, title: sTitle }))
    return [{ value: '', label: t('Categories') }, ...readOptions(categories)]
  }

  /** Opens a tab or a category. The site ignores the search text on "For You", so that tab clears it. */
  showTab(tab: ArticleTab, category: unknown = ''): void {
    Object.assign(this.shown, { tab, category })
    this.dropHiddenChanges()
    if (tab === 'me') this.draft.sSearch = ''
    this.onSearch()
  }

  /** Searching on "For You" opens "New", because "For You" ignores the search text. */
  override onSearch(): void {
    if (this.draft.sSearch && this.shown.tab === 'me') this.shown.tab = 'new'
    super.onSearch()
  }
}
