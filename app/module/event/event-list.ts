import { calendarOutline } from 'ionicons/icons'
import { ListController } from '@/global/base/list/list-controller'
import type { ListSettings } from '@/global/base/list/list-settings'
import { EventItem } from './event'

/** Creates a list of events, which `EventList` draws. */
export const createEventList = (settings: Partial<ListSettings<EventItem>>): ListController<EventItem> =>
  new ListController<EventItem>({
    apiService: 'event/get',
    itemModel: EventItem,
    noMoreText: 'No more events',
    emptyText: 'No events found.',
    icon: calendarOutline,
    ...settings,
  })
