import type { Loader } from '@/global/base/load/loader'

/**
 * Requests a part of the screen again if it has failed to load, such as the names of the categories. To be called once
 * a page of the list has arrived, because then there is a connection again.
 */
export function retryFailed(part: Loader<any>): void {
  if (part.hasLoadFailed) void part.load()
}
