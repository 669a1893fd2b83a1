import type { HttpSettings } from '@/global/request/http'
import type { Model } from '../item/model'
import type { Paging, Query } from './paging'

interface Settings<T extends Model> {
  itemModel: new () => T
  /** The request path; with `method: 'post'` for the lists that the site wants asked that way. */
  apiService?: string
  method?: 'get' | 'post'
  /** In place of a request: answers what the site would, from another server or from what the app has. */
  load?: (query: Query, settings: HttpSettings) => Promise<unknown>
  /** Asked at the start and at every reset: page size, owner, order … */
  getQueryData?: () => Query
  paging?: Paging
  /** Where the rows stand in the reply, if it isn't the list itself. */
  getRows?: (reply: any) => unknown
  /** Laid over every row of a batch. */
  getItemExtraData?: () => object
  /** 'up' for a conversation: older rows come on top, and the newest stands at the bottom. So does each page of it. */
  direction?: 'up'
  /** Where rows may come in another order than they stand in. */
  order?: (a: T, b: T) => number
  /** The quiet last line of a list that has rows. */
  noMoreText?: string
  /** False: the site is asked again each time that the list opens, and behind its rows when one comes back to it. */
  cache?: false
  /** After every good load. */
  onLoadMoreEnd?: (reply: any) => void
}

/** It takes one of the two sources. */
export type ListSettings<T extends Model> = Settings<T> &
  (Required<Pick<Settings<T>, 'apiService'>> | Required<Pick<Settings<T>, 'load'>>)
