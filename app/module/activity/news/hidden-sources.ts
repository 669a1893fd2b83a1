import { eyeOutline } from 'ionicons/icons'
import { ListController } from '@/global/base/list/list-controller'
import { Source } from '../source'

/** Whose posts the member has hidden. Posts of those taken off this list are shown again after "Save", not before. */
export class HiddenSources extends ListController<Source> {
  readonly shownAgain: Source[] = []

  constructor() {
    super({
      apiService: 'feed/get_unhide_from_list',
      itemModel: Source,
      query: { sSearch: '', iLimit: 40 },
      cache: false,
      empty: 'You have not hidden activity feeds from any sources.',
      icon: eyeOutline,
    })
  }

  /** Doesn't use `remove`: the site still lists it, so the next page of rows begins where it did. */
  showAgain(source: Source): void {
    if (this.isProcessing) return
    this.shownAgain.push(source)
    this.items = this.items.filter(item => item !== source)
  }

  /** Answers whether the site has saved it. */
  async save(): Promise<boolean> {
    const aItems = this.shownAgain.map(source => source.getReference())
    return !!(await this.send('feed/update_unhide_from', { aItems }))
  }
}
