import { isSameId, readList, type Text } from '@/global/request/values'
import { Loader } from '@/global/base/load/loader'
import { openModal } from '@/global/dialog/overlay'
import { type English, t } from '@/global/language/language'
import { FeedController } from '../list/feed-list'

/**
 * A choice of which posts the feed shows. Several filters may have the same type, for example one for each friend list.
 */
interface Filter {
  filter_type: string
  resource_title: Text
  content_id?: number | string
}

/** Creates a choice of the app's own. Its title is translated each time that it's drawn. */
const createFilter = (filter_type: string, title: English): Filter => ({
  filter_type,
  get resource_title() {
    return t(title)
  },
})

/** Not a filter, but an entry of the filter menu that opens the feed's settings. */
const settings = createFilter('settings', 'Settings')

/** Shows all posts. The news feed opens with this filter, and offers it if the site sends no filters of its own. */
const all = createFilter('all', 'All Updates')

const toHashtagFilter = (tag: string): Filter => ({
  filter_type: 'hashtag',
  resource_title: '#' + tag,
  content_id: tag,
})

/** The news feed: all posts, or only those with a hashtag. */
export class NewsFeed extends FeedController {
  filter: Filter
  private siteFilters: Filter[] = []
  private readonly loader: Loader<unknown>

  /** With a `hashtag`, this is the screen of that hashtag. Without one, it's the news feed itself. */
  constructor(private readonly hashtag = '') {
    super({
      iLimit: 5,
      iMinId: 0,
      iMaxId: 0,
      actionFilter: hashtag ? 'hashtag' : 'all',
      filterValue: hashtag,
    })
    this.filter = hashtag ? toHashtagFilter(hashtag) : all
    const onReply = (reply: unknown) => {
      this.siteFilters = readList(reply)
      this.isAdvFeed = this.siteFilters.length > 0
    }
    // The posts are shown even if the filters can't be loaded.
    this.loader = new Loader<unknown>('feed/filter_list', {}, { staysOnRefusal: true, quiet: true, onReply })
  }

  /** Reloads the posts. Filters that are outdated, or have failed to load, are loaded again as well. */
  override async refresh(): Promise<void> {
    void this.loader.reloadIfOutdated()
    await super.refresh()
  }

  /** The feed shows only some of the posts, such as those that the member has saved. */
  get isFiltered(): boolean {
    return this.filter.filter_type !== all.filter_type
  }
  /** Also true while the site's filters load for the first time, so that the posts don't move when the menu appears. */
  get hasFilterMenu(): boolean {
    const isFirstLoad = this.loader.isLoading && !this.loader.isReady
    return this.isAdvFeed || this.isFiltered || isFirstLoad
  }

  /** Returns the choices in their order: a chosen hashtag, the site's filters or else "All Updates", and "Settings". */
  getFilterMenu(): Filter[] {
    const chosenHashtag = this.filter.filter_type === 'hashtag' ? [this.filter] : []
    const offered = this.siteFilters.length ? this.siteFilters : [all]
    return [...chosenHashtag, ...offered, settings]
  }

  getChosenFilterIndex(): number {
    const { filter_type: type, content_id: id } = this.filter
    // The app's own filter `all` has no id, but stands for the site's filter of that type, which may have one.
    const hasId = id !== undefined && id !== null
    const isChosen = (choice: Filter) => choice.filter_type === type && (!hasId || isSameId(choice.content_id, id))
    return this.getFilterMenu().findIndex(isChosen)
  }

  /** Shows only the posts of this filter. One entry of the menu is no filter, and opens the settings. */
  chooseFilter(filter: Filter): void {
    if (filter.filter_type === settings.filter_type) return void this.openSettings()
    const leavesHashtagScreen = !!this.hashtag && filter.filter_type === all.filter_type
    if (leavesHashtagScreen) return this.goToPage('#/app/newsfeed')
    this.filter = filter
    this.onSearch({ actionFilter: filter.filter_type, filterValue: filter.content_id })
  }

  /** Filters the news feed by a hashtag. On the screen of another hashtag, opens a new screen instead. */
  protected override showHashtag(tag: string): void {
    const isOnOtherHashtag = !!this.hashtag && this.hashtag !== tag
    if (isOnOtherHashtag) super.showHashtag(tag)
    else this.chooseFilter(toHashtagFilter(tag))
  }

  private async openSettings(): Promise<void> {
    const isChanged = await openModal(() => import('./feed-settings.vue'), {})
    if (isChanged && !this.closed) this.onSearch()
  }
}
