import { BaseController } from '@/global/base/base-controller'
import { type Choice, readOptions } from '@/global/base/form/form-settings'
import { ListController } from '@/global/base/list/list-controller'
import { readRows } from '@/global/base/list/list-page'
import type { Paging } from '@/global/base/list/paging'
import { t } from '@/global/language/language'
import { Article } from '../article/article'

const LIMIT = 10
const newest = { owner_id: 'creation_date', order_direction: 'desc', enabled: 1 }

/** What each tab asks for, and by which name the site knows it. */
const tabs = {
  me: [
    { featured: 1, order: 'featured', order_direction: 'ASC' },
    { sType: 'article_recommended', checkPage: 1 },
  ],
  new: [newest, { sType: 'article_new', checkPage: 1 }],
  popular: [{ order: 'view_count' }, { sType: 'article_popular', checkPage: 1 }],
  'browse-category': [newest, {}],
}
export type BrowserTab = keyof typeof tabs

/** These articles have other names for what they say. A count of 0 isn't shown. */
const rename = ({ iId, sTitle, sFullPhotoUrl, sPhotoUrl, iTimeStamp, channelId, channelTitle, ...row }: any) => ({
  ...row,
  id: iId,
  title: sTitle,
  photo: sFullPhotoUrl || sPhotoUrl,
  timestamp: iTimeStamp,
  channel_id: channelId,
  channel_title: channelTitle,
  share_count: Number(row.share_count) || undefined,
  view_count: Number(row.view_count) || undefined,
})

const readArticles = (reply: any) => readRows(reply.data ?? reply)

const paging: Paging = {
  start: query => (query.page = 1),
  next: query => query.page++,
  isLast: reply => (readArticles(reply)?.length ?? 0) < LIMIT,
}

/** Articles as the site lists them for other places than the Inspiration screen. */
export class ArticleBrowserCtrl extends BaseController {
  tab: BrowserTab = 'me'
  category: unknown = ''
  query = { sSearch: '' }
  categories: Choice[] = []
  readonly list: ListController<Article>

  constructor() {
    super()
    this.list = new ListController({
      itemModel: Article,
      apiService: 'goal/articleListFetch',
      getQueryData: this.getQuery,
      getRows: reply => readArticles(reply)?.map(rename),
      paging,
      noMoreText: '',
    })
    void this.loadCategories()
  }

  show(tab: BrowserTab, category: unknown = ''): void {
    this.tab = tab
    this.category = category
    this.list.doResetQuery()
  }

  private getQuery(): object {
    const [order, name] = tabs[this.tab]
    return {
      ...order,
      draft: 0,
      search: 1,
      limit: LIMIT,
      page: 1,
      type: 'article',
      sSearch: this.tab === 'me' ? '' : this.query.sSearch,
      iCategoryId: this.category,
      ...name,
    }
  }

  private async loadCategories(): Promise<void> {
    const rows = await this.send('goal/getCategoryData', undefined, { method: 'get', isLoad: true, quiet: true })
    const options = (readRows(rows) ?? []).map(({ iId, sTitle }) => ({ id: iId, title: sTitle }))
    this.categories = [{ value: '', label: t('Categories') }, ...readOptions(options)]
  }
}
