import { onScopeDispose } from 'vue'
import { closeKeyboard } from '@/global/device/state'
import { useKept } from '@/global/navigation/kept'
import { sendPlace } from '@/global/ui/field/place'
import { BaseController } from './BaseController'
import type { ListController } from './ListController'
import type { Query } from './paging'

/**
 * A screen with a list and a search panel. The panel edits a draft; only Search changes what the list asks for. A place
 * that was picked in the field `aLocation` goes out as the site takes places.
 */
export class BrowseController<L extends ListController<any> = ListController> extends BaseController {
  list: L
  draft: Query
  /** The search panel is open; the bar at the foot of the screen gives way to it. */
  showAdvSearch = false
  protected query: Query

  /** `address` is the request's own name for that of the place. */
  constructor(
    list: L,
    query: Query = {},
    private readonly address?: string,
  ) {
    super()
    this.list = list
    const kept = useKept()
    this.query = kept?.get('search') ?? query
    this.draft = { ...this.query }
    onScopeDispose(() => kept?.set('search', this.query), true)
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

  /** What is sent of what the panel holds. */
  protected toQuery({ aLocation, ...fields }: Query): Query {
    return { ...fields, ...sendPlace(aLocation, this.address) }
  }
}
