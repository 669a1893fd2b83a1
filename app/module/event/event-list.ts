import { calendarOutline } from 'ionicons/icons'
import { ListController } from '@/global/base/list/list-controller'
import type { Query } from '@/global/base/list/paging'
import { EventItem } from './event'

/** Makes a list of events. `EventList` draws it. The page of a business loads its events with another request: `api`. */
export const createEventList = (query: Query, api = 'event/get'): ListController<EventItem> =>
  new ListController({
    apiService: api,
    itemModel: EventItem,
    query,
    noMoreText: 'No more events',
    empty: 'No events found.',
    icon: calendarOutline,
  })
