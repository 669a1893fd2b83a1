import { fieldsReceived } from '@/global/request/records'
import type { Reply } from '@/global/request/reply'
import { isSameItem } from '@/global/request/values'
import { sessionEnds } from '@/global/session/session'
import { itemChanged } from './item-events'

export type Fields = Record<string, any>

/** Returns the fields that the member has changed, with their new values. `item` has the values before the change. */
type Change = (item: Fields) => Fields

/** An item with changes to which the server hasn't responded yet. */
interface ChangedItem {
  record: object
  /** The changed fields, with the values that the server has. */
  serverFields: Fields
  /** In the order of the taps. */
  changes: Change[]
}
const changedItems = new Set<ChangedItem>()
// The next member must not see what this one has liked.
sessionEnds.add(() => changedItems.clear())

const findChangedItem = (record: object) => [...changedItems].find(item => isSameItem(item.record, record))

const getShownFields = ({ serverFields, changes }: ChangedItem): Fields =>
  changes.reduce((fields, change) => ({ ...fields, ...change(fields) }), serverFields)

function setFieldsEverywhere(item: object, fields: Fields) {
  Object.assign(item, fields)
  itemChanged.emit({ item, fields })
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
  const item = findChangedItem(record) ?? { record, serverFields: {}, changes: [] }
  const { serverFields } = item
  // A field without a pending change still shows the server's value.
  for (const name in change(record)) if (!(name in serverFields)) serverFields[name] = record[name]
  item.changes.push(change)
  changedItems.add(item)
  setFieldsEverywhere(record, getShownFields(item))

  const reply = await sendChange()
  const hasSessionEnded = !changedItems.has(item)
  if (hasSessionEnded) return
  if (reply) {
    const saved = change(serverFields)
    // The response has only some of the changed fields, or none.
    for (const name in saved) serverFields[name] = reply[name] ?? saved[name]
  }
  item.changes = item.changes.filter(other => other !== change)
  if (!item.changes.length) changedItems.delete(item)
  setFieldsEverywhere(record, getShownFields(item))
  return reply
}

fieldsReceived.add(({ record, fields }) => {
  const item = findChangedItem(record)
  if (!item) return
  for (const name in item.serverFields) if (name in fields) item.serverFields[name] = fields[name]
  Object.assign(fields, getShownFields(item))
})
