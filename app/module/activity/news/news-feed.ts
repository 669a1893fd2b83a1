import { isSameId, readList, type Text } from '@/global/request/values'
import { Loader } from '@/global/base/load/loader'
import { openModal } from '@/global/dialog/overlay'
import { t } from '@/global/language/language'
import { FeedController } from '../list/feed-list'

/**
 * A choice of which posts the feed shows. Several filters may have the same type, for example one for each friend list.
 */
interface Filter {
  filter_type: string
  resource_title: Text
  content_id?: number | string
}

const settings: Filter = {
  filter_type: 'settings',
  get resource_title() {
    return t('Settings')
  },
}

/** Shows all posts. The news feed opens with this filter, and offers it if the site sends no filters of its own. */
const all: Filter = {
  filter_type: 'all',
  get resource_title() {
    return t('All Updates')
  },
}

const toHashtagFilter = (tag: string): Filter => ({
  filter_type: 'hashtag',
  resource_title: '#' + tag,
  content_id: tag,
})

/** The news feed: all posts, or only those with a hashtag. */
export class NewsFeed extends FeedController {
  filter: Filter
  private filters: Filter[] = []
  private readonly hashtag: string
  private readonly loader: Loader<unknown>

  constructor(hashtag = '') {
    super({
      iLimit: 5,
      iMinId: 0,
      iMaxId: 0,
      actionFilter: hashtag ? 'hashtag' : 'all',
      filterValue: hashtag,
    })
    this.hashtag = hashtag
    this.filter = hashtag ? toHashtagFilter(hashtag) : all
    this.loader = new Loader<unknown>(
      'feed/filter_list',
      {},
      {
        isPart: true,
        quiet: true,
        onReply: reply => {
          this.filters = readList(reply)
          this.isAdvFeed = this.filters.length > 0
        },
      },
    )
  }

  /** Reloads the posts. Filters that are outdated, or have failed to load, are loaded again as well. */
  override async refresh(): Promise<void> {
    void this.loader.reloadIfOutdated()
    await super.refresh()
  }

  /**
   * True while the site's filters load, so that the posts don't move when the filter menu appears. Afterwards, false
   * if there is nothing to choose from.
   */
  get mayHaveFilters(): boolean {
    const isFirstLoad = this.loader.isLoading && !this.loader.isReady
    const isFiltered = this.filter.filter_type !== all.filter_type
    return this.isAdvFeed || isFiltered || isFirstLoad
  }

  /** Returns the choices in their order: a chosen hashtag, the site's filters or else "All Updates", and "Settings". */
  getFilterMenu(): Filter[] {
    const chosenHashtag = this.filter.filter_type === 'hashtag' ? [this.filter] : []
    const siteFilters = this.filters.length ? this.filters : [all]
    return [...chosenHashtag, ...siteFilters, settings]
  }

  getChosenFilterIndex(): number {
    const { filter_type, content_id } = this.filter
    return this.getFilterMenu().findIndex(choice => {
      if (choice.filter_type !== filter_type) return false
      // The app's own filter `all` has no id, while the site's filter of that type may have one.
      const hasId = content_id !== undefined && content_id !== null
      return !hasId || isSameId(choice.content_id, content_id)
    })
  }

  /** Shows only the posts of this filter. The choice "Settings" opens a window instead. */
  applyFilter(filter: Filter): void {
    if (filter.filter_type === settings.filter_type) return void this.openSettings()
    if (filter.filter_type === all.filter_type && this.hashtag) return this.goToPage('#/app/newsfeed')
    this.filter = filter
    this.onSearch({ actionFilter: filter.filter_type, filterValue: filter.content_id })
  }

  protected override showHashtag(tag: string): void {
    if (!this.hashtag || this.hashtag === tag) this.applyFilter(toHashtagFilter(tag))
    else super.showHashtag(tag)
  }

  private async openSettings(): Promise<void> {
    const isChanged = await openModal(() => import('./feed-settings.vue'), {})
    if (isChanged && !this.closed) this.onSearch()
  }
}
