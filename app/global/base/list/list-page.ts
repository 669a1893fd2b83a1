import { $http2, type HttpSettings } from '@/global/request/http2'
import { getDataVersion } from '@/global/request/changes'
import { withoutSetupWarning } from '@/global/request/reload-check'
import { HttpError } from '@/global/request/reply'
import type { ListSettings } from './list-settings'
import type { Query } from './paging'
import { tryReadList } from '@/global/request/values'

export interface ListPage {
  query: Query
  rows: object[]
  reply: any
  /** From `getDataVersion`, at the time of the request. Tells whether the member has changed something since. */
  dataVersion: number
}

/** Loads one page of a list. Throws if the response contains no list. */
export async function fetchPage(
  { apiService, method = 'get', load, getRows }: ListSettings<any>,
  query: Query,
  settings: HttpSettings,
): Promise<ListPage> {
  const dataVersion = getDataVersion()
  const options = { kind: 'load', ...settings } as const
  const request = () => load?.(query, options) ?? $http2[method](apiService!, query, options)
  const reply: any = (await withoutSetupWarning(request)) ?? {}
  const rows = tryReadList(getRows ? getRows(reply) : reply)
  // Counts like a missing response, so the list offers "Try again".
  if (!rows) throw new HttpError(0)
  // The server may send an empty array in place of a row. If these counted as rows, no page would be empty, and the list
  // would never end.
  return { query, rows: rows.filter(row => !Array.isArray(row)), reply, dataVersion }
}
