import { toRaw } from 'vue'
import { isSameId, isSet } from './values'

// What is on the screen keeps its record when it's read again, because the member may be changing it just now.

/** The fields that the site has sent of each record. */
const sent = new WeakMap<object, Iterable<string>>()

/**
 * To be told of each answer that is laid over a record. Not of a like, a follow or a request of the member's: that holds until
 * the site says otherwise, since not every list tells of it.
 */
export function addSentFields(record: object, answer: object): void {
  const fields = sent.get(toRaw(record)) ?? []
  sent.set(toRaw(record), new Set([...fields, ...Object.keys(answer)]))
}

/**
 * Lays all that the site has of a record by now over it. What it no longer sends no longer holds, such as the answer of
 * somebody who has left an event.
 */
export function renewRecord<T extends object>(record: T, fresh: T): T {
  const known = toRaw(record)
  const fields = toRaw(fresh)
  for (const field of sent.get(known) ?? []) if (!(field in fields)) delete record[field as keyof T]
  sent.set(known, Object.keys(fields))
  // Only what has changed: to set a field takes time, and there may be thousands of rows.
  for (const field in fields) if (known[field] !== fields[field]) record[field] = fields[field]
  return record
}

/** The same for rows. Those that weren't `shown` yet bring their own records. */
export const renewRecords = <T extends object>(shown: T[], fresh: T[], getId: (row: T) => unknown): T[] =>
  fresh.map(row => {
    const id = getId(row)
    return renewRecord((isSet(id) ? shown.find(other => isSameId(getId(other), id)) : undefined) ?? row, row)
  })
