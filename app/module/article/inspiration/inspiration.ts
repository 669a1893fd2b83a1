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
import { createArticleList } from '../article-list'

/** The site's numbers for the tabs. */
export const tabs = { forYou: 1, new: 2, popular: 3, category: 4 }

/** Stands for the quotes among the ids of the categories. It isn't sent. */
const QUOTES = 1000
/** `sOrder` and `sCateTitle` never change here, but the site expects them. */
const query = { sSearch: '', sOrder: 'new', iCateId: 0, sType: tabs.forYou, sCateTitle: '' }
const search = { placeholder: 'Search Articles' } as const

/**
 * The screen "Inspiration": articles by tab, category and search text. The tab "For You" shows articles about the
 * topics that the member follows.
 */
export class Inspiration extends BrowseController<ListController<Article>> {
  /** Also true if the member has chosen topics once, but follows none of them any more. */
  hasChosenTopics = false
  /** Loads the categories and `hasChosenTopics`. */
  readonly loader: Loader = new Loader('goal/postCategoriesGet', undefined, { onReply: this.setHasChosenTopics })

  constructor() {
    super({ title: 'Inspiration', list: createArticleList('goal/insightSearch', query), search })
  }

  private setHasChosenTopics({ followingChannelIds }: Reply): void {
    const wasTopicPickerOpen = this.loader.isReady && this.isChoosingTopics
    // The site sends `false` to members who have never chosen topics, and to others a list, which may be empty.
    this.hasChosenTopics = isSet(followingChannelIds)
    // The member had already chosen topics, for example because the reply to their choice got lost. So the topic picker
    // closes, and "For You" must load: the list still has the articles of another tab.
    if (wasTopicPickerOpen && !this.isChoosingTopics) this.onSearch()
  }

  get categoryFilterChoices(): Choice[] {
    const rows = readList(this.loader.reply?.categories)
    const choices: Choice[] = rows.map(({ cate_id, label }) => ({ value: cate_id, label: plainText(label) }))
    choices.push({ value: QUOTES, label: t('Quotes') })
    choices.sort((a, b) => a.label.localeCompare(b.label))
    return [{ value: 0, label: t('Categories') }, ...choices]
  }

  /** The member has never chosen topics, so "For You" shows the topic picker instead of articles. */
  get isChoosingTopics(): boolean {
    return !this.hasChosenTopics && this.draft.sType === tabs.forYou
  }

  /** Opens a tab or a category, and keeps the search text. The category "Quotes" opens a screen of its own. */
  showTab(sType: number, iCateId: unknown = 0): void {
    if (iCateId === QUOTES) return this.goToPage(quotes.address)
    Object.assign(this.draft, { sType, iCateId })
    this.onSearch()
  }

  /** While the topic picker is shown, there is no list to load. The search text stays in `draft` for the next tab. */
  override onSearch(): void {
    if (!this.isChoosingTopics) super.onSearch()
  }

  /** Searches for the text that the member has entered. The topic picker has no articles, so searching there opens "New". */
  searchText(): void {
    if (this.isChoosingTopics && this.draft.sSearch) this.draft.sType = tabs.new
    this.onSearch()
  }

  /** To be called once the site has saved the topics that the member wants to follow. */
  showArticles(): void {
    this.hasChosenTopics = true
    this.onSearch()
  }

  async refresh(): Promise<void> {
    if (!this.isChoosingTopics) await this.list.refresh()
  }
}
