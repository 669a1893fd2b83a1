import { $http2, type HttpSettings } from '@/global/request/http2'
import { HttpError, isRefused } from '@/global/request/reply'
import type { ListSettings } from './list-settings'
import type { Query } from './paging'
import { readList } from '../item/values'

/** The site has refused to send rows, perhaps with a message. */
export class Refusal extends Error {}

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
  const options = { ...settings, isLoad: true }
  const reply: any = await (load?.(query, options) ?? $http2[method](apiService, query, options))
  if (isRefused(reply)) throw new Refusal(reply.error_message)
  const rows = readRows(getRows ? getRows(reply ?? {}) : reply)
  if (!rows) throw new HttpError(0)
  return { rows, reply: reply ?? {} }
}

/**
 * The site may send an empty list as `false` or `null`, and a list from which it has removed a row as an object whose
 * fields are numbers. Answers nothing for anything else.
 */
export function readRows(list: unknown): Record<string, any>[] | undefined {
  if (!list) return []
  const isList = typeof list === 'object' && Object.keys(list).every(key => /^\d+$/.test(key))
  return isList ? readList(Object.values(list)) : undefined
}
