import { toRaw } from 'vue'
import type { Model } from '../item/model'
import type { Query } from './paging'

/** Knows which query has brought each record of a list. */
export class Origins<T extends Model> {
  private readonly queries = new WeakMap<T, Query>()

  note(items: T[], query: Query): void {
    for (const item of items) this.queries.set(toRaw(item), query)
  }

  getQuery(item?: T): Query | undefined {
    return item && this.queries.get(toRaw(item))
  }
}
