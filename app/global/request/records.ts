import { toRaw } from 'vue'
import { createEvent } from '@/global/events'
import { isSameId, isSet } from './values'

// When data is reloaded, the records on the screen are updated and not replaced, because an action on one of them may
// be pending.

/**
 * Emitted when the server has sent `fields` of a record, before they're shown. A listener can add the member's pending
 * changes to them, so that these stay visible.
 */
export const fieldsReceived = createEvent<{ record: object; fields: Record<string, any> }>()

/** For each record, the fields that it has received from the server. */
const receivedFields = new WeakMap<object, Set<string>>()

/**
 * Remembers which fields a response has added to a record, so that `renewRecord` can delete those that are no longer
 * sent. Not to be called for fields that the app sets by itself, for example after a tap on "Like": some lists never
 * send these, so they would be deleted although the member still likes the item.
 */
export function markReceivedFields(record: object, reply: object): void {
  const fields = receivedFields.get(toRaw(record)) ?? []
  receivedFields.set(toRaw(record), new Set([...fields, ...Object.keys(reply)]))
}

/**
 * Updates the `known` record of an item from a `fresh` one, and returns it. Deletes fields that the server no longer sends,
 * such as an old RSVP. Without a known record, it returns the fresh one.
 */
export function renewRecord<T extends object>(known: T | undefined, fresh: T): T {
  const record = known ?? fresh
  const rawRecord = toRaw(record)
  const rawFresh = toRaw(fresh)
  const receivedBefore = receivedFields.get(rawRecord) ?? []
  // This comes before the event, because its listeners can add fields to `rawFresh` that the server hasn't sent.
  receivedFields.set(rawRecord, new Set(Object.keys(rawFresh)))
  fieldsReceived.emit({ record, fields: rawFresh })
  for (const field of receivedBefore) {
    if (!(field in rawFresh)) delete record[field as keyof T]
  }
  // Only changed fields are set: there can be thousands of rows, and Vue takes time for each field that is set.
  for (const field in rawFresh) {
    if (rawRecord[field] !== rawFresh[field]) record[field] = rawFresh[field]
  }
  return record
}

/**
 * Returns the rows of a reloaded list. Those that were already `shown` keep their records, which are updated with the
 * `fresh` ones.
 */
export const renewRecords = <T extends object>(shown: T[], fresh: T[], getId: (row: T) => unknown): T[] =>
  fresh.map(row => {
    const id = getId(row)
    const known = isSet(id) ? shown.find(other => isSameId(getId(other), id)) : undefined
    return renewRecord(known, row)
  })
