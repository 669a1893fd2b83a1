import { calendarOutline } from 'ionicons/icons'
import { ListController } from '@/global/base/list/list-controller'
import type { Query } from '@/global/base/list/paging'
import { EventItem } from './event'

/** Events for an `EventList`. Pages of other items give their own query, and some also their own request. */
export const listEvents = (query: Query, api = 'event/get'): ListController<EventItem> =>
  new ListController({
    apiService: api,
    itemModel: EventItem,
    query,
    noMoreText: 'No more events',
    empty: 'No events found.',
    icon: calendarOutline,
  })
