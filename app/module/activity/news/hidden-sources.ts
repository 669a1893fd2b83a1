import { ListController } from '@/global/base/list/list-controller'
import { Source } from '../model/source'

/** What is taken off here comes back to the feed with "Save", not before. */
export class HiddenSourcesCtrl extends ListController<Source> {
  readonly taken: Source[] = []

  constructor() {
    super({
      api: 'feed/get_unhide_from_list',
      itemModel: Source,
      getQueryData: () => ({ sSearch: '', iPage: 1, iLimit: 40 }),
      cache: false,
    })
  }

  /** The site still lists it: this is no removal that the next page must heed. */
  take(source: Source): void {
    if (this.isProcessing) return
    this.taken.push(source)
    this.items = this.items.filter(item => item !== source)
  }

  /** Answers whether the site has taken it. */
  async save(): Promise<boolean> {
    const aItems = this.taken.map(source => ({ iItemId: source.getId(), sItemType: source.getType() }))
    return !!(await this.send('feed/update_unhide_from', { aItems }))
  }
}
