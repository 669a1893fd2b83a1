import { closeKeyboard } from '@/global/device/state'
import { BaseController } from './BaseController'
import type { ListController } from './ListController'
import type { Query } from './paging'

/** A screen with a list and a search panel. The panel edits a draft; only Search changes what the list asks for. */
export class BrowseController<L extends ListController<any> = ListController> extends BaseController {
  list: L
  draft: Query
  /** The search panel is open; the bar at the foot of the screen gives way to it. */
  showAdvSearch = false
  private query: Query

  constructor(list: L, query: Query = {}) {
    super()
    this.list = list
    this.query = query
    this.draft = { ...query }
  }

  toggleSearch(): void {
    this.showAdvSearch = !this.showAdvSearch
    this.draft = { ...this.query }
  }

  onSearch(): void {
    this.query = { ...this.draft }
    this.showAdvSearch = false
    this.list.onSearch(this.query)
    void closeKeyboard()
  }
}
