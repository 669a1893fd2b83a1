import { toRaw } from 'vue'
import type { Model } from '../item/model'
import type { Query } from './paging'

/** Knows of each record of a list which query has brought it, and which fields the site has sent. */
export class Origins<T extends Model> {
  private readonly known = new WeakMap<T, { query?: Query; fields: string[] }>()

  /**
   * Answers the record to show. One that is `present` stays, takes over the new fields, and loses those that the site
   * no longer sends.
   */
  lay(record: T, present?: T): T {
    const fields = Object.keys(toRaw(record))
    const last = present && this.known.get(toRaw(present))
    for (const field of last?.fields ?? []) if (!(field in record)) delete present![field as keyof T]
    const kept = present ? Object.assign(present, toRaw(record)) : record
    this.known.set(toRaw(kept), { query: last?.query, fields })
    return kept
  }

  note(items: T[], query: Query): void {
    for (const item of items) this.known.get(toRaw(item))!.query = query
  }

  getQuery(item?: T): Query | undefined {
    return item && this.known.get(toRaw(item))?.query
  }
}
