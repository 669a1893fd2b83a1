import { closeKeyboard } from '@/global/device/state'
import { sendPlace } from '@/global/ui/field/place'
import { Controller } from '../controller'
import type { ListController } from './list-controller'
import type { Query } from './paging'
import { isSameId, isSet } from '../item/values'

/**
 * A screen with a list and a search panel. The panel edits a draft; only Search changes what the list asks for. A place
 * that was picked in the field `aLocation` goes out as the site takes places.
 */
export class BrowseController<L extends ListController<any> = ListController> extends Controller {
  list: L
  draft: Query
  /** The search panel is open; the bar at the foot of the screen gives way to it. */
  showAdvSearch = false
  protected query: Query
  /** What the panel holds as long as nobody looks for anything. */
  readonly start: Query

  /** `address` is the request's own name for that of the place. */
  constructor(
    list: L,
    query: Query = {},
    private readonly address?: string,
  ) {
    super()
    this.list = list
    this.start = { ...query }
    this.query = query
    this.draft = { ...query }
  }

  /** The list shows only what was looked for. */
  get isSearching(): boolean {
    return Object.entries(this.query).some(([name, value]) => !isSame(value, this.start[name]))
  }

  toggleSearch(): void {
    this.showAdvSearch = !this.showAdvSearch
  }

  onSearch(): void {
    this.query = { ...this.draft }
    this.showAdvSearch = false
    this.list.onSearch(this.toQuery(this.query))
    void closeKeyboard()
  }

  showAll(): void {
    this.draft = { ...this.start }
    this.onSearch()
  }

  /** What is sent of what the panel holds. */
  protected toQuery({ aLocation, ...fields }: Query): Query {
    return { ...fields, ...sendPlace(aLocation, this.address) }
  }
}

const isAll = (value: unknown) => !isSet(value) || value === 'all'
const isSame = (a: unknown, b: unknown) => (isAll(a) && isAll(b)) || isSameId(a, b)
