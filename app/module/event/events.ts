import { BrowseController } from '@/global/base/list/browse-controller'
import type { Field, Option } from '@/global/base/form/form-settings'
import type { ListController } from '@/global/base/list/list-controller'
import type { Query } from '@/global/base/list/paging'
import { $http2 } from '@/global/request/http2'
import { isSet, readList } from '@/global/request/values'
import { getPosition } from '@/global/device/position'
import { $modal } from '@/global/dialog/modal'
import { t } from '@/global/language/language'
import type { EventItem } from './event'
import { createEventList } from './event-list'

/** Sent until the phone's position is known. */
const noPosition = { lat: 0, long: 0, within: 0 }
/** A radius in kilometres that covers the whole Earth, so that a list sorted by distance leaves no event out. */
const EVERYWHERE = 20_033
/** Members who don't share their position are told only once what they miss, and not on every tab. */
let isToldNoPosition = false

/** The screen with upcoming events, past events, or the member's own. */
export class Events extends BrowseController<ListController<EventItem>> {
  /** Undefined until the phone's position is known. */
  private position?: typeof noPosition

  constructor(sView: string) {
    const isMine = sView === 'my'
    const query: Query = {
      sView,
      sSearch: '',
      iCategoryId: 0,
      iLimit: 5,
      sOrder: 'starttime',
      // The member's own events can't be sorted by distance.
      ...(!isMine && noPosition),
    }
    super({
      title: 'Events',
      tabs: [
        { label: 'Upcoming', address: '#/app/events' },
        { label: 'Past Events', address: '#/app/events/past' },
        { label: 'My Events', address: '#/app/events/my' },
      ],
      add: { to: '#/app/events/add', label: 'Create Event', permission: 'event.create' },
      list: createEventList({
        query,
        // The position may arrive after a page or a search. All later requests send it.
        load: (pageQuery, settings) => $http2.get('event/get', { ...pageQuery, ...this.position }, settings),
      }),
      search: {
        placeholder: 'Search events',
        load: {
          api: 'event/form_search',
          onReply: ({ isAdvEvents }) => {
            // Only sites with the advanced event module can sort by distance.
            if (isSet(isAdvEvents)) void this.enableDistanceSort()
          },
        },
        fields: isMine ? undefined : (_query, { categories }) => this.getFilterFields(categories),
      },
    })
  }

  private getFilterFields(categories: unknown): Field[] {
    const orders: Option[] = [
      ['starttime', 'Start Time'],
      ['creation_date', 'Recently Created'],
      ['member_count', 'Most Popular'],
    ]
    if (this.position) orders.push(['distance', 'Distance'])
    return [
      { name: 'iCategoryId', label: 'Category', options: [[0, 'All Categories'], ...readList(categories)], half: true },
      { name: 'sOrder', label: 'List By', options: orders, half: true },
    ]
  }

  /** Offers to sort by distance as soon as the phone's position is known. If the phone doesn't tell it, an alert says so. */
  private async enableDistanceSort(): Promise<void> {
    try {
      const { latitude, longitude } = await getPosition()
      this.position = { lat: latitude, long: longitude, within: EVERYWHERE }
    } catch (error) {
      if (this.closed || isToldNoPosition) return
      isToldNoPosition = true
      const text = (error as Error).message
      await $modal.alert(text || t('Device cannot get your current position. Sorting by distance is not available.'))
    }
  }
}
