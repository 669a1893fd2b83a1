import { markRaw } from 'vue'
import { closeKeyboard } from '@/global/device/state'
import type { English } from '@/global/language/language'
import type { AddTarget } from '@/global/ui/page/add-button.vue'
import type { RowShape } from '@/global/ui/list/skeleton-row.vue'
import type { PageTab } from '@/global/ui/page/foot-tabs.vue'
import type { Fields } from '../form/form-settings'
import { toPlaceFields } from '../form/place'
import { BaseController } from '../base-controller'
import type { ListController } from './list-controller'
import type { Query } from './paging'
import { isSameId } from '@/global/request/values'

/** What the member can search a list by. Texts are translated when they're drawn. */
export interface SearchSettings {
  /** Stands in the empty text box. Without it there's no box, and the search begins with the first choice. */
  placeholder?: English
  /** The request's name for the text, if not `sSearch`. */
  text?: string
  fields?: Fields
  /** The request for the fields' choices. */
  load?: { api: string; data?: object; take?: (reply: any) => void }
  /** What the panel holds at first, if not everything that the list asks for then. */
  start?: Query
  /** Answers what is sent, where that isn't simply what the panel holds. */
  body?: (held: Query) => Query
}

/** How one directory differs from another; `BrowsePage` shows an example. Texts are translated when they're drawn. */
interface BrowseSettings<L> {
  title: English
  list: L
  /** That of a row while it's loading. */
  shape?: RowShape
  /** The package's other lists. */
  tabs?: PageTab[]
  /** The plus in the title bar, for members whom the site allows this. An empty list shows it again, with the label. */
  add?: { to: AddTarget; label?: English; permission?: string }
  /** An empty list offers this in place of the plus. */
  next?: { to: string; label: English }
  search?: SearchSettings
}

/**
 * A list with everything that stands around it. The search panel changes only the `draft`, until the member taps
 * "Search": then the list asks for that. A place in the field `aLocation` is sent as the site takes places.
 */
export class BrowseController<L extends ListController<any> = ListController> extends BaseController {
  readonly settings: BrowseSettings<L>
  list: L
  draft: Query
  showAdvSearch = false
  protected query: Query
  /** What the panel holds before the member searches. */
  readonly start: Query

  constructor(settings: BrowseSettings<L>) {
    super()
    this.settings = markRaw(settings)
    this.list = settings.list
    this.start = { ...(settings.search?.start ?? settings.list.getBaseQuery()) }
    this.query = { ...this.start }
    this.draft = { ...this.start }
  }

  get isSearching(): boolean {
    return Object.entries(this.query).some(([name, value]) => !isSame(value, this.start[name]))
  }

  toggleSearch(): void {
    this.showAdvSearch = !this.showAdvSearch
  }

  onSearch(): void {
    const { body = sendFields } = this.settings.search ?? {}
    this.query = { ...this.draft }
    this.showAdvSearch = false
    this.list.onSearch(body(this.query))
    if (!this.closed) void closeKeyboard()
  }

  showAll(): void {
    this.draft = { ...this.start }
    this.onSearch()
  }
}

const sendFields = ({ aLocation, ...fields }: Query): Query => ({ ...fields, ...toPlaceFields(aLocation) })

/** The text "0" is a choice like any other, such as that of the verified business pages. */
const isAll = (value: unknown) => !value || value === 'all'
const isSame = (a: unknown, b: unknown) => (isAll(a) && isAll(b)) || isSameId(a, b)
