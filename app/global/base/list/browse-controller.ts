import { markRaw, watch } from 'vue'
import { closeKeyboard } from '@/global/device/state'
import type { English } from '@/global/language/language'
import type { AddTarget } from '@/global/ui/page/add-button.vue'
import type { RowShape } from '@/global/ui/list/skeleton-row.vue'
import type { PageTab } from '@/global/ui/page/foot-tabs.vue'
import { type Fields, getFields } from '../form/form-settings'
import { toPlaceFields } from '../form/place'
import { BaseController } from '../base-controller'
import type { ListController } from './list-controller'
import type { Query } from './paging'
import { isSameId } from '@/global/request/values'

/** What the member can search a list by. Texts are translated when they're drawn. */
export interface SearchSettings {
  /** The placeholder of the text box. Without it there's no text box, and each change of a field starts the search. */
  placeholder?: English
  /** The name of the text in the request, if not `sSearch`. */
  text?: string
  fields?: Fields
  /** The request for the options of the fields. */
  load?: { api: string; data?: object; onReply?: (reply: any) => void }
  /** The initial values of the panel, if not the list's own `query`. */
  start?: Query
  /** Converts the values of the panel for the request. */
  body?: (values: Query) => Query
}

/** What is special about a screen that lists items, such as all events. `BrowsePage` has an example. Texts are translated there. */
interface BrowseSettings<L> {
  title: English
  list: L
  /** The shape of the placeholder rows while the list is loading. */
  shape?: RowShape
  /** The package's other lists. */
  tabs?: PageTab[]
  /** The plus button in the title bar, for members who have the permission. An empty list also shows it, with the label. */
  add?: { to: AddTarget; label?: English; permission?: string }
  /** A link that an empty list shows in place of the plus button. */
  emptyListLink?: { to: string; label: English }
  search?: SearchSettings
}

/**
 * The state of a `BrowsePage`: a list with a search panel. The panel changes only the `draft`, which becomes the query of
 * the list when the member taps "Search". A place in the field `aLocation` is converted for the request.
 */
export class BrowseController<L extends ListController<any> = ListController> extends BaseController {
  readonly settings: BrowseSettings<L>
  list: L
  /** The values of the panel before the member searches. */
  readonly initialQuery: Query
  /** The values that the panel has now. */
  draft: Query
  /** The values that the panel had at the last search. */
  protected searched: Query
  isSearchOpen = false

  constructor(settings: BrowseSettings<L>) {
    super()
    this.settings = markRaw(settings)
    this.list = settings.list
    this.initialQuery = { ...(settings.search?.start ?? settings.list.getBaseQuery()) }
    this.searched = { ...this.initialQuery }
    this.draft = { ...this.initialQuery }
    const { text = 'sSearch', fields } = settings.search ?? {}
    const isCleared = () => !this.draft[text] && !!this.searched[text]
    // Lists all items again when the member empties a panel that is only a text box. Otherwise the items that were found
    // would look like all there are. The panel and the keyboard stay open for another text.
    if (!fields) watch(isCleared, isNowCleared => isNowCleared && this.searchList())
  }

  get isFiltered(): boolean {
    return Object.entries(this.searched).some(([name, value]) => !isSameFilter(value, this.initialQuery[name]))
  }

  /**
   * To be called with the response to the search's `load`. Selects the options with which the fields begin, which doesn't
   * count as a search by the member.
   */
  selectInitialOptions(reply: any): void {
    const { fields = [], load } = this.settings.search!
    for (const { name, initial } of getFields(fields, this.draft, reply)) {
      if (initial === undefined) continue
      for (const query of [this.initialQuery, this.draft]) query[name] ??= initial
    }
    load?.onReply?.(reply)
  }

  toggleSearchPanel(): void {
    this.isSearchOpen = !this.isSearchOpen
  }

  /** Closes the panel, and loads the list anew with what the member has chosen there. */
  onSearch(): void {
    this.isSearchOpen = false
    this.searchList()
    if (!this.closed) void closeKeyboard()
  }
  private searchList(): void {
    const { body = toRequestQuery } = this.settings.search ?? {}
    this.searched = { ...this.draft }
    this.list.onSearch(body(this.searched))
  }

  /**
   * To be called before a tab above the list starts a search. If the panel is closed, the member can't see what they have
   * changed there without searching for it, so that doesn't count.
   */
  protected dropHiddenChanges(): void {
    if (!this.isSearchOpen) this.draft = { ...this.searched }
  }

  clearSearch(): void {
    this.draft = { ...this.initialQuery }
    this.onSearch()
  }
}

const toRequestQuery = ({ aLocation, ...fields }: Query): Query => ({ ...fields, ...toPlaceFields(aLocation) })

/** Whether a value stands for "all". The text "0" doesn't: it's the option "Verified" among the business pages. */
const isNoFilter = (value: unknown) => !value || value === 'all'
const isSameFilter = (a: unknown, b: unknown) => (isNoFilter(a) && isNoFilter(b)) || isSameId(a, b)
