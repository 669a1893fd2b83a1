import { type English, t } from '@/global/language/language'
import { markAllOutdated, waitForChanges } from '@/global/request/changes'
import { Refusal } from '@/global/request/reply'
import { toTypedText } from '@/global/text/markup'
import type { Loader } from '../load/loader'
import type { Values } from './form-settings'

/*
 * Keeps what others have changed while the member was editing the same thing. A form sends all of its values, and would undo
 * these changes with old values. So it loads the values once more before it sends them.
 *
 * If the member and somebody else have changed the same value, the form isn't sent. An alert says so, and the member can
 * save again or cancel.
 */

/** On a slow connection, saving waits no longer than this for the newest values. */
const LONGEST_WAIT = 3000

export const CONFLICT: English =
  'This was changed elsewhere after you had begun. Saving replaces that, cancelling keeps it.'

/** Forms whose member has read about a conflict. The next "Save" then replaces what was changed elsewhere. */
const warnedLoaders = new WeakSet<object>()

/**
 * To be called in the `request` of an action that saves. Loads the newest values, and passes them to `merge`, which returns
 * true if there is a conflict. Then this throws, and also if the server refuses to load what the member edits, because it
 * was deleted. On a bad connection, it does nothing, so that saving works as well as without it.
 */
export async function mergeNewest<T>(loader: Loader<T>, merge: (newest: T) => boolean): Promise<void> {
  const loading = waitForChanges().then(() => loader.fetch())
  const timeout = new Promise<undefined>(done => setTimeout(done, LONGEST_WAIT, undefined))
  try {
    const newest = await Promise.race([loading, timeout])
    const hasConflict = !!newest && merge(newest)
    // Not twice in a row: if a value differs with each load, the member could never save.
    const wasWarned = warnedLoaders.delete(loader)
    if (!hasConflict || wasWarned) return
    warnedLoaders.add(loader)
    throw new Refusal(t(CONFLICT))
  } catch (error) {
    if (!(error instanceof Refusal)) return console.warn(error)
    // Other screens may still show what was changed or deleted elsewhere.
    markAllOutdated()
    throw error
  }
}

/**
 * Returns the same text for values that mean the same, although they differ:
 * - A field may have "2" where the server sends 2. After a save, the server may send line breaks as markup, and leave out
 *   the space that keyboards add to a word.
 * - The address of a picture may end with a signature, such as "?key=…", which is another one after each load.
 * - Records may contain counters and pictures, so only their ids and types are compared.
 */
function toComparable(value: unknown): string {
  if (Array.isArray(value)) return JSON.stringify(value.map(toComparable))
  if (value && typeof value === 'object') {
    const ids = Object.entries(value).filter(([name]) => /id$|type$/i.test(name))
    return JSON.stringify(ids.length ? ids.map(String) : value)
  }
  const text = toTypedText(String(value)).trim()
  return text.replace(/(\ssrc="[^"?]*)\?[^"]*/gi, '$1')
}
export const isSame = (a: unknown, b: unknown): boolean => toComparable(a) === toComparable(b)
const includes = (list: unknown[], row: unknown) => list.some(other => isSame(other, row))

/** Returns the `loaded` list with the rows that the member has added, and without those that they have removed. */
function mergeLists(before: unknown[], entered: unknown[], loaded: unknown[]): unknown[] {
  const kept = loaded.filter(row => includes(entered, row) || !includes(before, row))
  const added = entered.filter(row => !includes(before, row) && !includes(loaded, row))
  return [...kept, ...added]
}

/**
 * Compares the values that the member has `entered` with those that the server had `before` and has now. Returns true if
 * there is a conflict. Lists, such as the selected options of a field, are merged instead.
 */
export function mergeChanges(entered: Values, before: Values, loaded: Values): boolean {
  const isChangedTwice = (name: string) =>
    name in loaded && !isSame(loaded[name], before[name]) && !isSame(loaded[name], entered[name])
  let hasConflict = false
  for (const name of Object.keys(before).filter(isChangedTwice)) {
    const lists = [before[name], entered[name], loaded[name]] as const
    if (lists.every(Array.isArray)) entered[name] = mergeLists(...lists)
    // An object of a class, such as `Pictures`, merges its changes by itself.
    else hasConflict ||= !isClassObject(entered[name])
  }
  return hasConflict
}

/** Whether the value is an object of a class, such as `Pictures`, and not a plain object or a list. */
export const isClassObject = (value: any): boolean =>
  !!value && typeof value === 'object' && ![Object, Array].includes(value.constructor)
