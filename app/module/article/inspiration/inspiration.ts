import { BrowseController } from '@/global/base/list/browse-controller'
import type { Choice } from '@/global/base/form/form-settings'
import type { ListController } from '@/global/base/list/list-controller'
import { Loader } from '@/global/base/load/loader'
import { isSet, readList } from '@/global/request/values'
import { t } from '@/global/language/language'
import type { Reply } from '@/global/request/reply'
import { plainText } from '@/global/text/markup'
import { quotes } from '../board/boards'
import type { Article } from '../article'
import { listArticles } from '../article-list'

export const tabs = { forYou: 1, new: 2, popular: 3, category: 4 }

const QUOTES = 1000
const query = { sSearch: '', sOrder: 'new', iCateId: 0, sType: tabs.forYou, sCateTitle: '' }
const search = { placeholder: 'Search Articles' } as const

/** Articles by tab, category and text. "For You" is what is written about the topics that a member follows. */
export class Inspiration extends BrowseController<ListController<Article>> {
  readonly loader: Loader
  /** The categories, and which topics the member follows: an empty list means that they follow some. */
  private known: Reply = {}

  constructor() {
    super({ title: 'Inspiration', list: listArticles('goal/insightSearch', query), search })
    this.loader = new Loader('goal/postCategoriesGet', undefined, { take: this.take })
  }

  private take(reply: Reply): void {
    const wasChoosing = this.loader.isReady && this.isChoosingTopics
    this.known = reply
    // The site has their topics, although its answer got lost: the list still has what the last tab showed.
    if (wasChoosing && !this.isChoosingTopics) this.onSearch()
  }

  get categories(): Choice[] {
    const rows = readList(this.known.categories)
    const categories = rows.map(({ cate_id, label }) => ({ value: cate_id, label: plainText(label) }))
    return [
      { value: 0, label: t('Categories') },
      ...[...categories, { value: QUOTES, label: t('Quotes') }].sort((a, b) => a.label.localeCompare(b.label)),
    ]
  }

  get isFollowing(): boolean {
    return isSet(this.known.followingChannelIds)
  }

  /** Instead of "For You", members who follow no topic choose some. */
  get isChoosingTopics(): boolean {
    return !this.isFollowing && this.draft.sType === tabs.forYou
  }

  /** Keeps the text that is searched for. */
  show(sType: number, iCateId: unknown = 0): void {
    if (iCateId === QUOTES) return this.goToPage(quotes.address)
    Object.assign(this.draft, { sType, iCateId })
    this.onSearch()
  }

  override onSearch(): void {
    if (this.isChoosingTopics) this.query = { ...this.draft }
    else super.onSearch()
  }

  /** The member has chosen topics. */
  follow(): void {
    this.known.followingChannelIds = true
    this.onSearch()
  }

  async refresh(): Promise<void> {
    if (!this.isChoosingTopics) await this.list.refresh()
  }
}
