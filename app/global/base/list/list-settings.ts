import type { English } from '@/global/language/language'
import type { HttpSettings } from '@/global/request/http2'
import type { Model } from '../item/model'
import type { Paging, Query } from './paging'

interface Settings<T extends Model> {
  itemModel: new () => T
  /** The request that returns the rows. */
  apiService?: string
  method?: 'get' | 'post'
  /**
   * Loads the rows from another server or from the app itself, in the form of the usual response. If this returns undefined,
   * `apiService` is requested.
   */
  load?: (query: Query, settings: HttpSettings) => Promise<unknown> | undefined
  /** Sent with each request: page size, owner, order … A function is called again after a search or a refresh. */
  query?: Query | (() => Query)
  paging?: Paging
  /** Finds the rows in a response that isn't simply a list of them. */
  getRows?: (reply: any) => unknown
  /** Fields that every row gets in addition to those from the server. */
  getItemExtraData?: () => object
  /**
   * For a conversation: the newest row is at the bottom, and older ones are loaded at the top. The server sends each page in
   * this order.
   */
  goesUp?: boolean
  /** Sorts the rows, if the server may send them in another order. */
  compare?: (a: T, b: T) => number
  /** Stands below the last row, such as "No more events". */
  noMoreText?: English
  /** The text below the `icon` when there are no rows. */
  emptyText?: English
  icon?: string
  /** False: the list is reloaded each time that it opens, and when the member comes back to it. */
  cache?: false
  /**
   * After an action on a row, the row stays until the list opens again, for example an accepted friend request. The server
   * may no longer list it.
   */
  keepsDone?: true
}

/** The rows come from `apiService` or from `load`. */
export type ListSettings<T extends Model> = Settings<T> &
  (Required<Pick<Settings<T>, 'apiService'>> | Required<Pick<Settings<T>, 'load'>>)
