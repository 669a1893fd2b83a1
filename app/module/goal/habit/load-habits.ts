import type { Query } from '@/global/base/list/paging'
import { $http, type HttpSettings } from '@/global/request/http'
import { HttpError } from '@/global/request/reply'

/** Where a member has no habits, the site may answer with nothing at all. */
export async function loadHabits(query: Query, settings: HttpSettings, method: 'get' | 'post' = 'get') {
  try {
    return await $http[method]('goal/habitFetch', query, settings)
  } catch (error) {
    if (error instanceof HttpError && error.body === '') return []
    throw error
  }
}
