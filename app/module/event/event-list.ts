import { calendarOutline } from 'ionicons/icons'
import { ListController } from '@/global/base/list/list-controller'
import type { Query } from '@/global/base/list/paging'
import { EventItem } from './event'

/** Creates a list of events, which `EventList` draws. `api` is the request that loads the events. */
export const createEventList = (query: Query, api = 'event/get'): ListController<EventItem> =>
  new ListController({
    apiService: api,
    itemModel: EventItem,
    query,
    noMoreText: 'No more events',
    emptyText: 'No events found.',
    icon: calendarOutline,
  })
