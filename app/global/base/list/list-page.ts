import { $http2, type HttpSettings } from '@/global/request/http2'
import { readRenewable } from '@/global/request/changes'
import { HttpError } from '@/global/request/reply'
import type { ListSettings } from './list-settings'
import type { Query } from './paging'
import { readRows } from '@/global/request/values'

export interface ListPage {
  rows: object[]
  reply: any
  query: Query
  /** That of `changes.ts` when it was asked for. */
  version: number
}

/** Loads one page of a list. A reply without a list counts as none. */
export async function fetchPage(
  { apiService = '', method = 'get', load, getRows }: ListSettings<any>,
  query: Query,
  settings: HttpSettings,
): Promise<Pick<ListPage, 'rows' | 'reply'>> {
  const options = { kind: 'load', ...settings } as const
  const reply: any = await readRenewable(() => load?.(query, options) ?? $http2[method](apiService, query, options))
  const rows = readRows(getRows ? getRows(reply ?? {}) : reply)
  if (!rows) throw new HttpError(0)
  // An empty row in every page would otherwise keep the list from ending.
  return { rows: rows.filter(row => !Array.isArray(row)), reply: reply ?? {} }
}
