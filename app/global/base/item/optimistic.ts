import { fieldsReceived } from '@/global/request/records'
import type { Reply } from '@/global/request/reply'
import { isSameItem } from '@/global/request/values'
import { itemChanged } from './item-events'

export type Fields = Record<string, any>

/** Returns the fields that the member has changed, with their new values. `item` has the values before the change. */
type Change = (item: Fields) => Fields

/** The changes of an item to which the server hasn't responded yet. */
interface PendingItem {
  record: object
  /** The changed fields, with the values that the server has. */
  serverFields: Fields
  /** In the order of the taps. */
  changes: Change[]
}
const pendingItems = new Set<PendingItem>()

const findPendingItem = (record: object) => [...pendingItems].find(pending => isSameItem(pending.record, record))

const getShownFields = ({ serverFields, changes }: PendingItem): Fields =>
  changes.reduce((fields, change) => ({ ...fields, ...change(fields) }), serverFields)

function setFieldsEverywhere(record: object, fields: Fields) {
  Object.assign(record, fields)
  itemChanged.emit({ item: record, fields })
}

/**
 * Shows a change of an item at once, and sends it with `sendChange`. The member can tap again before the response.
 *
 * What is shown is always computed from the server's values and the pending changes. So a refused change is just left
 * out, and the others stay visible if the item is reloaded meanwhile.
 *
 *     await updateOptimistically(event, () => ({ iRsvp }), () => this.send('event/addrsvp', { iRsvp }))
 */
export async function updateOptimistically(
  record: Fields,
  change: Change,
  sendChange: () => Promise<Reply | undefined>,
): Promise<Reply | undefined> {
  const pending = findPendingItem(record) ?? { record, serverFields: {}, changes: [] }
  const { serverFields } = pending
  // A field without a pending change still shows the server's value.
  for (const name in change(record)) if (!(name in serverFields)) serverFields[name] = record[name]
  pending.changes.push(change)
  pendingItems.add(pending)
  setFieldsEverywhere(record, getShownFields(pending))

  const reply = await sendChange()
  if (reply) {
    const saved = change(serverFields)
    // The response has only some of the changed fields, or none.
    for (const name in saved) serverFields[name] = reply[name] ?? saved[name]
  }
  pending.changes = pending.changes.filter(other => other !== change)
  if (!pending.changes.length) pendingItems.delete(pending)
  setFieldsEverywhere(record, getShownFields(pending))
  return reply
}

// If the item is loaded again meanwhile, the pending changes are added to the `fields` before the record gets them.
fieldsReceived.add(({ record, fields }) => {
  const pending = findPendingItem(record)
  if (!pending) return
  const { serverFields } = pending
  for (const name in serverFields) if (name in fields) serverFields[name] = fields[name]
  Object.assign(fields, getShownFields(pending))
})
