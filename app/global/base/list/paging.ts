import type { Model } from '../item/model'

export type Query = Record<string, any>

/** How a list asks for its next rows. Names of fields are the site's: each list has its own. */
export interface Paging {
  /** The query of the first load. */
  start: (query: Query) => void
  /**
   * After a load that brought rows. `items` is the whole list by now, in the order in which it loads, and `last` the row
   * that the page ended with: not always the list's last one, for the page may have brought nothing new.
   */
  next: (query: Query, items: Model[], reply: any, last?: Model) => void
  /** True when the reply itself says that nothing follows. */
  isLast?: (reply: any) => boolean
  /**
   * Removals move the later rows up, by so many pages at most: those are asked again, and rows that come twice show once.
   * Where the query names a row, that row may be gone. A list without this knows no removals on the site.
   */
  afterRemoval?: (query: Query, items: Model[], pages: number) => void
  /** Can ask for rows newer than those it has. */
  hasNew?: boolean
}

export const byPage: Paging = {
  start: query => (query.iPage = 1),
  next: query => query.iPage++,
  afterRemoval: (query, _items, pages) => (query.iPage = Math.max(query.iPage - pages, 1)),
}

/** `iMinId` is the first row's id, even when it is the highest. */
const markEnds = (query: Query, items: Model[], last = items.at(-1)) =>
  Object.assign(query, { iMinId: items[0]?.getId() ?? 0, iMaxId: last?.getId() ?? 0 })

export const byRange: Paging = {
  start: query => Object.assign(query, { iMinId: 0, iMaxId: 0, sAction: 'more' }),
  next: (query, items, _reply, last) => markEnds(query, items, last),
  afterRemoval: (query, items) => markEnds(query, items),
  hasNew: true,
}

/** The id of the last row, under the name that the request has for it. */
export function byLastId(field: string): Paging {
  const mark = (query: Query, last?: Model) => (query[field] = last?.getId() ?? 0)
  return {
    start: query => (query[field] = 0),
    next: (query, _items, _reply, last) => mark(query, last),
    afterRemoval: (query, items) => mark(query, items.at(-1)),
  }
}

/** A mark from the last reply; a reply without one is the last page. */
export const byToken = (field: string, read: (reply: any) => unknown): Paging => ({
  start: query => (query[field] = ''),
  next: (query, _items, reply) => (query[field] = read(reply)),
  isLast: reply => !read(reply),
})

export const once: Paging = { start: () => {}, next: () => {}, isLast: () => true }
