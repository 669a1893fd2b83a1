import type { English } from '@/global/language/language'
import type { HttpSettings } from '@/global/request/http2'
import type { Model } from '../item/model'
import type { Paging, Query } from './paging'

interface Settings<T extends Model> {
  itemModel: new () => T
  /** The request that answers the rows. */
  apiService?: string
  method?: 'get' | 'post'
  /**
   * In place of that request, for rows from another server or from the app itself: answers what the site would, or nothing
   * to have the site asked.
   */
  load?: (query: Query, settings: HttpSettings) => Promise<unknown> | undefined
  /** What is sent along: page size, owner, order … A function answers it anew each time that the list starts over. */
  query?: Query | (() => Query)
  paging?: Paging
  /** Finds the rows in a reply that is more than their list. */
  getRows?: (reply: any) => unknown
  /** Fields that every row gets, besides those that the site sends. */
  getItemExtraData?: () => object
  /**
   * For a conversation: the newest row stands at the bottom, and older ones load above. Each page has that order, too.
   */
  goesUp?: boolean
  /** For rows that may come in another order than they stand in. */
  order?: (a: T, b: T) => number
  /** Stands below the last row, such as "No more events". */
  noMoreText?: English
  /** Said when there are no rows, below the icon. */
  empty?: English
  icon?: string
  /** False: the site is asked again each time that the list opens, and when the member comes back to it. */
  cache?: false
  /**
   * Rows with which the member has done something stay until the list opens again, although the site may list them no
   * longer: a friend request that was accepted, for example.
   */
  keepsDone?: true
  /** Runs after each page that has come. */
  onLoadMoreEnd?: (reply: any) => void
}

/** The rows come from `apiService` or from `load`. */
export type ListSettings<T extends Model> = Settings<T> &
  (Required<Pick<Settings<T>, 'apiService'>> | Required<Pick<Settings<T>, 'load'>>)
