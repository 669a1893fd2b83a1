import { toRaw } from 'vue'
import { isSameItem } from './values'

/*
 * Lets the actions on an item take turns, so that each tap counts once, and the server gets them in the order of the taps:
 *
 * - An action waits for earlier ones on the same item, and for those whose data has the same ids. But it doesn't wait
 *   for actions that mark the item as busy in another field: see the option `busyField` of `send`.
 * - A tap is ignored if it repeats the last pending request with the same ids. Earlier ones don't matter, so a member who
 *   turns something on, off and on again sends three requests.
 */

/** An action as it's known at the tap. Its fields are explained at `SendOptions`. */
interface Tap {
  api: string
  data?: object
  record?: object
  busyField: string | false
  evenIfPending?: true
}

/** A pending action on a record. */
interface Turn {
  record: object
  busyField: string
  /** The ids in its data, such as "iEventId,7". Empty if it has none, or if `data` is a function. */
  ids: string
  /** Its request as JSON. */
  request: string
  /** Settles once the server has responded, or when the action was cancelled. */
  end: Promise<unknown>
}
const pendingTurns = new Set<Turn>()

/**
 * Runs an action, and sets the `busyField` of its record meanwhile. `runAfter` is called at once, with the earlier actions for
 * which it has to wait. Returns undefined if the tap is ignored.
 */
export async function takeTurn<T>(
  { api, data, record, busyField, evenIfPending }: Tap,
  runAfter: (earlierActions: Promise<unknown>[]) => Promise<T>,
): Promise<T | undefined> {
  if (!record || !busyField) return runAfter([])
  const ids = joinIdFields(data)
  const request = JSON.stringify([api, data])
  const getTurnsOfField = () => [...pendingTurns].filter(turn => turn.busyField === busyField)
  const isOfRecord = (turn: Turn) => turn.record === toRaw(record)
  const hasSameIds = (turn: Turn) => turn.ids === ids

  const lastTurn = getTurnsOfField().filter(hasSameIds).findLast(isOfRecord)
  const isSecondTap = lastTurn?.request === request
  if (isSecondTap && !evenIfPending) return

  const earlierTurns = getTurnsOfField().filter(turn => isSameItem(turn.record, record) || (ids && hasSameIds(turn)))
  const end = runAfter(earlierTurns.map(turn => turn.end))

  const turn: Turn = { record: toRaw(record), busyField, ids, request, end }
  // Other actions on the record may still be pending after this one.
  const updateBusyField = () => Object.assign(record, { [busyField]: getTurnsOfField().some(isOfRecord) })
  pendingTurns.add(turn)
  updateBusyField()
  try {
    return await end
  } finally {
    pendingTurns.delete(turn)
    updateBusyField()
  }
}

/** Returns the ids in a request's data as a text, because an id from an address is "7" and not 7. */
const joinIdFields = (data: object = {}): string =>
  String(Object.entries(data).filter(([name, id]) => /id$/i.test(name) && id))
