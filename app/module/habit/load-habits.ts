import type { Query } from '@/global/base/list/paging'
import { $http2, type HttpSettings } from '@/global/request/http2'
import { HttpError } from '@/global/request/reply'

/** Where a member has no habits, the site may answer with nothing at all. */
export async function loadHabits(query: Query, settings: HttpSettings, method: 'get' | 'post' = 'get') {
  try {
    return await $http2[method]('goal/habitFetch', query, settings)
  } catch (error) {
    if (error instanceof HttpError && error.body === '') return []
    throw error
  }
}
