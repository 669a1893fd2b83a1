import type { Model } from '../item/model'

export type Query = Record<string, any>

/** How a list requests its next page. The server has several ways for that, each with its own fields in the query. */
export interface Paging {
  /** Makes the query ask for the first page. */
  start: (query: Query) => void
  /** Makes the query ask for the rows after `last`. `items` are all rows up to there, in the order in which they load. */
  next: (query: Query, items: Model[], last: Model, reply: any) => void
  /** Like `next`, after a row was removed from the list. Without `last`, no row is left. */
  afterRemoval?: (query: Query, items: Model[], last?: Model) => void
  /** Returns true if the response says that this is the last page. */
  isLast?: (reply: any) => boolean
  /** Makes the query ask only for rows that are newer than the first one. */
  askForNew?: (query: Query, first: Model) => void
}

export const byPageNumber = (pageField: string): Paging => ({
  start: query => (query[pageField] = 1),
  next: query => query[pageField]++,
  // On the server, later rows have moved up, one of them to the page before. So that page is loaded once more.
  afterRemoval: query => (query[pageField] = Math.max(query[pageField] - 1, 1)),
})
export const byPage = byPageNumber('iPage')

/** The query contains the ids of the first and the last row: `iMinId` is the first one, even if it's the highest. */
const askForRange = (query: Query, items: Model[] = [], last?: Model) =>
  Object.assign(query, { iMinId: (items[0] ?? last)?.getId() ?? 0, iMaxId: last?.getId() ?? 0, sAction: 'more' })
export const byRange: Paging = {
  start: query => askForRange(query),
  next: askForRange,
  afterRemoval: askForRange,
  askForNew: (query, first) => Object.assign(query, { iMinId: first.getId(), sAction: 'new' }),
}

/** The query contains the id of the last row. */
export const byLastId = (queryField: string): Paging => {
  const askForRowsAfter = (query: Query, _items?: Model[], last?: Model) => (query[queryField] = last?.getId() ?? 0)
  return { start: askForRowsAfter, next: askForRowsAfter, afterRemoval: askForRowsAfter }
}

/** Each response contains a token for the next page, except the last one. */
export const byToken = (queryField: string, readToken: (reply: any) => unknown): Paging => ({
  start: query => (query[queryField] = ''),
  next: (query, _items, _last, reply) => (query[queryField] = readToken(reply)),
  isLast: reply => !readToken(reply),
})

/** There is only one page. */
export const singlePage: Paging = { start: () => {}, next: () => {}, isLast: () => true }
