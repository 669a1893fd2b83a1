import { closeKeyboard } from '@/global/device/state'
import { sendPlace } from '../form/place'
import { BaseController } from '../base-controller'
import type { ListController } from './list-controller'
import type { Query } from './paging'
import { isSameId, isSet } from '../item/values'

/**
 * A screen with a list and a search panel. The panel changes only the `draft`, until the member taps "Search": then the
 * list asks for that. A place in the field `aLocation` is sent as the site takes places.
 */
export class BrowseController<L extends ListController<any> = ListController> extends BaseController {
  list: L
  draft: Query
  showAdvSearch = false
  protected query: Query
  /** What the panel holds before the member searches. */
  readonly start: Query

  /** `address` is the request's name for the address of the place. */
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

  /** Turns what the panel holds into what is sent. */
  protected toQuery({ aLocation, ...fields }: Query): Query {
    return { ...fields, ...sendPlace(aLocation, this.address) }
  }
}

const isAll = (value: unknown) => !isSet(value) || value === 'all'
const isSame = (a: unknown, b: unknown) => (isAll(a) && isAll(b)) || isSameId(a, b)
