import { readList } from '@/global/request/values'
import { BrowseController } from '@/global/base/list/browse-controller'
import { type Choice, type Option, readOptions } from '@/global/base/form/form-settings'
import type { ListController } from '@/global/base/list/list-controller'
import { Loader } from '@/global/base/load/loader'
import { boardQuery, createPostList } from './board-list'
import type { BoardPost } from './board-post'
import { quotes } from './boards'

const query = { ...boardQuery, sType: 'new' }

/** The screen "Quotes": the posts of that board, by tab, category and search text. */
export class Quotes extends BrowseController<ListController<BoardPost>> {
  private readonly loader = new Loader<unknown>('goal/clipboardCate')

  constructor() {
    super({
      title: 'Quotes',
      list: createPostList(quotes, query),
      search: {
        placeholder: 'Search Clipboard',
        fields: () => [
          { name: 'iChannelId', label: 'List By', options: this.categories, show: this.categories.length > 1 },
        ],
      },
    })
  }

  /** The options of the search panel. The tabs show the same ones as `categoryFilterChoices`. */
  private get categories(): Option[] {
    return [[0, 'Categories'], ...readList(this.loader.reply)]
  }
  get categoryFilterChoices(): Choice[] {
    return readOptions(this.categories)
  }

  /**
   * Opens a tab or a category, and keeps the search text. A tab shows the posts of all categories. A category shows its
   * posts in the order of the last tab.
   */
  showTab(fields: { sType?: 'new' | 'popular'; iChannelId: unknown }): void {
    this.dropHiddenChanges()
    Object.assign(this.draft, fields)
    // The tab isn't in the search panel, so the search button must not mark it as a search.
    this.initialQuery.sType = this.draft.sType
    this.onSearch()
  }
}
