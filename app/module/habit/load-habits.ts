import type { Query } from '@/global/base/list/paging'
import { $http2, type HttpSettings } from '@/global/request/http2'
import { readEmptyList } from '@/global/request/reply'

/** Where a member has no habits, the site may answer with nothing at all. */
export const loadHabits = (query: Query, settings: HttpSettings): Promise<unknown> =>
  $http2.get('goal/habitFetch', query, settings).catch(readEmptyList)
