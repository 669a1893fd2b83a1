import { $http, type HttpSettings } from '@/global/request/http'
import { HttpError, isRefused } from '@/global/request/reply'
import type { ListSettings } from './list-settings'
import type { Query } from './paging'
import { readList } from '../item/values'

/** The source said no, with its own words or none. */
export class Refusal extends Error {}

export interface ListPage {
  rows: object[]
  reply: any
  /** What it was asked for with. */
  query: Query
  /** It holds whatever the member had changed by then. */
  version: number
}

/** Asks a list's source for its next rows. Whatever is no list counts as lost. */
export async function fetchPage(
  { api = '', method = 'get', load, getRows }: ListSettings<any>,
  query: Query,
  settings: HttpSettings,
): Promise<Pick<ListPage, 'rows' | 'reply'>> {
  const options = { ...settings, isLoad: true }
  const reply: any = await (load?.(query, options) ?? $http[method](api, query, options))
  if (isRefused(reply)) throw new Refusal(reply.error_message)
  const rows = readRows(getRows ? getRows(reply ?? {}) : reply)
  if (!rows) throw new HttpError(0)
  return { rows, reply: reply ?? {} }
}

/**
 * The site sends an empty list as `false` or `null` as well, and one that has lost a row as an object with numbers for
 * names.
 */
export function readRows(list: unknown): Record<string, any>[] | undefined {
  if (!list) return []
  const isList = typeof list === 'object' && Object.keys(list).every(key => /^\d+$/.test(key))
  return isList ? readList(Object.values(list)) : undefined
}
