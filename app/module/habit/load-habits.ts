import type { Query } from '@/global/base/list/paging'
import { $http2, type HttpSettings } from '@/global/request/http2'
import { allowEmptyReply } from '@/global/request/reply'

/** Loads the habits of a member. If there are none, the site may send an empty response, which isn't an error. */
export const loadHabits = (query: Query, settings: HttpSettings): Promise<unknown> =>
  $http2.get('goal/habitFetch', query, settings).catch(allowEmptyReply)
