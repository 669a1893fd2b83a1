import { toRaw } from 'vue'

/*
 * Lets the actions on an item take turns, so that each tap counts once, and the server gets them in the order of the taps:
 *
 * - An action waits for earlier ones on the same item, and for those whose data has the same ids. But it doesn't wait
 *   for actions that mark the item as busy in another field: see the option `busyField` of `send`.
 * - A tap is ignored if the same request is pending, unless another one with the same ids was tapped after that. So a
 *   member who turns something on, off and on again sends three requests.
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
  itemKey: unknown
  /** The ids in its data, such as "iEventId,7". Empty if it has none, or if `data` is a function. */
  ids: string
  /** Its request as JSON. */
  request: string
  /** Settles once the server has responded, or when the action was cancelled. */
  end: Promise<unknown>
}
const pendingTurns = new Set<Turn>()

/** Finds the pending actions that keep this field of the record true. */
const findTurnsOf = (record: object, busyField: string): Turn[] =>
  [...pendingTurns].filter(turn => turn.record === toRaw(record) && turn.busyField === busyField)

/**
 * Runs an action, and sets the `busyField` of its record meanwhile. `run` is called at once, with the earlier actions for
 * which it has to wait. Returns undefined if the tap is ignored.
 */
export async function takeTurn<T>(
  { api, data, record, busyField, evenIfPending }: Tap,
  run: (earlierActions: Promise<unknown>[]) => Promise<T>,
): Promise<T | undefined> {
  if (!record || !busyField) return run([])

  const ids = joinIdFields(data)
  const request = JSON.stringify([api, data])
  const lastTurn = findTurnsOf(record, busyField).findLast(turn => turn.ids === ids)
  const isSecondTap = lastTurn?.request === request
  if (isSecondTap && !evenIfPending) return

  const itemKey = getItemKey(record)
  const isSameItem = (turn: Turn) => turn.itemKey === itemKey || (ids !== '' && turn.ids === ids)
  const earlierTurns = [...pendingTurns].filter(turn => turn.busyField === busyField && isSameItem(turn))
  const end = run(earlierTurns.map(turn => turn.end))

  const turn: Turn = { record: toRaw(record), busyField, itemKey, ids, request, end }
  const updateBusyField = () => Object.assign(record, { [busyField]: findTurnsOf(record, busyField).length > 0 })
  pendingTurns.add(turn)
  updateBusyField()
  try {
    return await end
  } finally {
    pendingTurns.delete(turn)
    updateBusyField()
  }
}

/**
 * Returns a key for the item that a record stands for, because an item can be shown in several places, each time with
 * another record. The key is the `editedItemKey` of a form, or the item's type and id, or else the record itself.
 */
export function getItemKey(record: any): unknown {
  if (record.editedItemKey) return record.editedItemKey
  const isItem = record.getType?.() && record.getId()
  return isItem ? record.cacheKey() : toRaw(record)
}

/** Returns the ids in a request's data as a text, because an id from an address is "7" and not 7. */
const joinIdFields = (data: object = {}): string =>
  String(Object.entries(data).filter(([name, id]) => /id$/i.test(name) && id))
