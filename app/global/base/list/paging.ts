import type { Model } from '../item/model'

export type Query = Record<string, any>

/** How a list asks for its next page. The site has several ways, each with its own fields in the query. */
export interface Paging {
  /** Makes the query ask for the first page. */
  start: (query: Query) => void
  /**
   * Makes it ask for the next one. `items` is the whole list in the order in which it loads, and `last` the row behind which
   * that begins. It isn't always the last one of the list, which may be read again, or have brought nothing new.
   */
  next: (query: Query, items: Model[], reply: any, last?: Model) => void
  /** Whether the reply says that no other page follows. */
  isLast?: (reply: any) => boolean
  /** The query can ask for only those rows that are newer than the first one. */
  hasNew?: boolean
  /** The query has the page's number: what it brings depends on how many rows stand before it. */
  hasPageNumbers?: boolean
  /** The query can ask for what stands behind any row. */
  isByRow?: boolean
}

export const byPage: Paging = {
  start: query => (query.iPage = 1),
  next: query => query.iPage++,
  hasPageNumbers: true,
}

/** The site calls the first row's id `iMinId`, even if it's the highest. */
const markEnds = (query: Query, items: Model[], last = items.at(-1)) =>
  Object.assign(query, { iMinId: items[0]?.getId() ?? 0, iMaxId: last?.getId() ?? 0 })

export const byRange: Paging = {
  start: query => Object.assign(query, { iMinId: 0, iMaxId: 0, sAction: 'more' }),
  next: (query, items, _reply, last) => markEnds(query, items, last),
  hasNew: true,
  isByRow: true,
}

/** The query names the last row's id. */
export function byLastId(field: string): Paging {
  const mark = (query: Query, last?: Model) => (query[field] = last?.getId() ?? 0)
  return {
    start: query => (query[field] = 0),
    next: (query, _items, _reply, last) => mark(query, last),
    isByRow: true,
  }
}

/** Each reply has a token for the next page. The last one has none. */
export const byToken = (field: string, read: (reply: any) => unknown): Paging => ({
  start: query => (query[field] = ''),
  next: (query, _items, reply) => (query[field] = read(reply)),
  isLast: reply => !read(reply),
})

/** There is only one page. */
export const singlePage: Paging = { start: () => {}, next: () => {}, isLast: () => true }
