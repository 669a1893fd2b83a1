import type { Model } from '../item/model'

export type Query = Record<string, any>

/** How a list requests its next page. The server has several ways for that, each with its own fields in the query. */
export interface Paging {
  /** Makes the query ask for the first page. */
  start: (query: Query) => void
  /** Makes the query ask for the rows after `last`. `items` are all rows up to there, in the order in which they load. */
  next: (query: Query, items: Model[], reply: any, last: Model) => void
  /** Returns true if the response says that this is the last page. */
  isLast?: (reply: any) => boolean
  /** Makes the query ask only for rows that are newer than the first one. */
  askForNew?: (query: Query, first: Model) => void
}

export const byPageNumber = (pageField: string): Paging => ({
  start: query => (query[pageField] = 1),
  next: query => query[pageField]++,
})
export const byPage = byPageNumber('iPage')

/** The query contains the ids of the first and the last row: `iMinId` is the first one, even if it's the highest. */
export const byRange: Paging = {
  start: query => Object.assign(query, { iMinId: 0, iMaxId: 0, sAction: 'more' }),
  next: (query, items, _reply, last) =>
    Object.assign(query, { iMinId: (items[0] ?? last).getId(), iMaxId: last.getId() }),
  askForNew: (query, first) => Object.assign(query, { iMinId: first.getId(), sAction: 'new' }),
}

/** The query contains the id of the last row. */
export const byLastId = (queryField: string): Paging => ({
  start: query => (query[queryField] = 0),
  next: (query, _items, _reply, last) => (query[queryField] = last.getId()),
})

/** Each response contains a token for the next page, except the last one. */
export const byToken = (queryField: string, readToken: (reply: any) => unknown): Paging => ({
  start: query => (query[queryField] = ''),
  next: (query, _items, reply) => (query[queryField] = readToken(reply)),
  isLast: reply => !readToken(reply),
})

/** There is only one page. */
export const singlePage: Paging = { start: () => {}, next: () => {}, isLast: () => true }
