import { BrowseController } from '@/global/base/list/browse-controller'
import type { Fields, Option } from '@/global/base/form/form-settings'
import type { ListController } from '@/global/base/list/list-controller'
import type { Query } from '@/global/base/list/paging'
import { isSet, readList } from '@/global/base/item/values'
import { getPosition } from '@/global/device/position'
import { $modal } from '@/global/dialog/modal'
import { t } from '@/global/language/language'
import type { EventItem } from './event'
import { listEvents } from './event-list'

const nowhere = { lat: 0, long: 0, within: 0 }
/** Half way round the Earth, in kilometres: sorted by distance, no event is left out. */
const EVERYWHERE = 20_033

/** Members who don't share their position are told only once, not with every tab. */
let isTold = false

const getStart = (sView: string): Query => ({
  sView,
  iPage: 1,
  sSearch: '',
  iCategoryId: 0,
  iLimit: 5,
  sOrder: 'starttime',
  ...(sView !== 'my' && nowhere),
})

/** The events to come, those that are over, or the member's own. */
export class EventsCtrl extends BrowseController<ListController<EventItem>> {
  private categories: Option[] = []
  private hasForm = false
  private hasPlace = false
  private readonly first: Query

  constructor(sView: string) {
    const start = getStart(sView)
    super(
      listEvents(() => ({ ...start })),
      start,
    )
    this.first = start
    void this.loadForm()
  }

  get fields(): Fields {
    return [
      { name: 'iCategoryId', label: 'Category', options: [[0, 'All Categories'], ...this.categories], half: true },
      {
        name: 'sOrder',
        label: 'List By',
        options: [
          ['starttime', 'Start Time'],
          ['creation_date', 'Recently Created'],
          ['member_count', 'Most Popular'],
          ...(this.hasPlace ? [['distance', 'Distance'] satisfies Option] : []),
        ],
        half: true,
      },
    ]
  }

  /** Choices that didn't come are asked for again each time that the panel opens. */
  override toggleSearch(): void {
    super.toggleSearch()
    if (this.showAdvSearch && !this.hasForm) void this.loadForm()
  }

  private async loadForm(): Promise<void> {
    const reply = await this.send('event/form_search', {}, { method: 'get', quiet: true })
    if (!reply) return
    this.hasForm = true
    this.categories = readList(reply.categories)
    if (isSet(reply.isAdvEvents)) await this.findPlace()
  }

  /** Adds the position to all requests from here on. */
  private async findPlace(): Promise<void> {
    try {
      const { latitude: lat, longitude: long } = await getPosition()
      const queries = [this.first, this.start, this.draft, this.list.listData]
      for (const query of queries) if (query) Object.assign(query, { lat, long, within: EVERYWHERE })
      this.hasPlace = true
    } catch (error) {
      if (this.closed || isTold) return
      isTold = true
      const text = (error as Error).message
      await $modal.alert(text || t('Device cannot get your current position. Sorting by distance is not available.'))
    }
  }
}
