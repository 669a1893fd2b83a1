import { readList } from '@/global/request/values'
import { BrowseController } from '@/global/base/list/browse-controller'
import { type Choice, type Option, readOptions } from '@/global/base/form/form-settings'
import type { ListController } from '@/global/base/list/list-controller'
import { Loader } from '@/global/base/load/loader'
import { boardQuery, listPosts } from './board-list'
import type { BoardPost } from './board-post'
import { quotes } from './boards'

const query = { ...boardQuery, sType: 'new' }

export class Quotes extends BrowseController<ListController<BoardPost>> {
  private readonly loader: Loader<unknown>

  constructor() {
    const loader = new Loader<unknown>('goal/clipboardCate')
    // Without a connection neither came: once the rows are there, this is asked for again.
    super({
      title: 'Quotes',
      list: listPosts(quotes, query, () => loader.isLost && loader.load()),
      search: {
        placeholder: 'Search Clipboard',
        fields: () => [{ name: 'iChannelId', label: 'List By', options: this.options, show: this.options.length > 1 }],
      },
    })
    this.loader = loader
  }

  private get options(): Option[] {
    return [[0, 'Categories'], ...readList(this.loader.reply)]
  }
  get categories(): Choice[] {
    return readOptions(this.options)
  }

  /** A tab shows all categories, a category keeps the order of the last tab. What is searched for stays. */
  show(fields: { sType?: 'new' | 'popular'; iChannelId: unknown }): void {
    Object.assign(this.draft, fields)
    this.onSearch()
  }
}
