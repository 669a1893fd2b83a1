import { effect, type EffectScope, effectScope, onScopeDispose, watch } from 'vue'
import { storage } from '@/global/device/storage'
import { sessionBegins, sessionEnds } from '@/global/session/session'
import { $viewer } from '@/global/session/viewer'

/** Something that was entered, as it's stored: so it outlasts the app and the session. */
export interface Kept {
  place: string
  /** What was entered, as JSON. */
  text: string
  isOnItsWay: boolean
  /** A file of the device was a part of it: nobody can say whether that's still there. */
  lacksFile: boolean
  time: number
}

interface Entered {
  /** A session begins, with what its member had entered, or ends, with nothing. */
  begin: (stored: Kept[]) => void
  /** Answers all that is to be stored. It's called again after something in that has changed. */
  read: () => Kept[]
  /** So much of it is on its way to the site. */
  countSent: () => number
}

const KEY = 'entered'
/** Nobody knows any more what they began so long ago. */
const LONGEST = 7 * 24 * 3600_000
const PAUSE = 1000
/** Who dictates may not pause for minutes. */
const LONGEST_WAIT = 10_000

/** By their members. */
const readStored = () => storage.getRecord<Record<string, unknown>>(KEY) ?? {}
const getFresh = (kept: unknown): Kept[] =>
  Array.isArray(kept) ? kept.filter(({ time }: Kept) => Date.now() - time < LONGEST) : []

/** Those of other members on this phone stay as they are. Where there is no room for all, the longest text goes. */
function store(member: string, kept: Kept[]): void {
  const all = Object.entries({ ...readStored(), [member]: kept })
    .map(([id, texts]) => [id, getFresh(texts)] as const)
    .filter(([, texts]) => texts.length)
  if (!all.length) return storage.remove(KEY)
  if (storage.setRecord(KEY, Object.fromEntries(all)) || !kept.length) return
  const longest = Math.max(...kept.map(({ text }) => text.length))
  store(
    member,
    kept.filter(({ text }) => text.length < longest),
  )
}

/** Empties the device's memory for a member who has left the site, but for what others on this phone were entering. */
export function clearStorage(member: string): void {
  const all = readStored()
  storage.clear()
  storage.setRecord(KEY, all)
  store(member, [])
}

let scope: EffectScope | undefined
let isEnding = false
let storeNow = () => {}

/** A letter only starts the time anew: all that was entered is read once the member pauses. */
function follow({ begin, read, countSent }: Entered): void {
  const member = String($viewer.get('iUserId') ?? '')
  begin(getFresh(readStored()[member]))
  let timer: ReturnType<typeof setTimeout> | undefined
  let latest = 0
  const wait = () => {
    latest ||= Date.now() + LONGEST_WAIT
    clearTimeout(timer)
    timer = setTimeout(storeNow, Math.min(PAUSE, latest - Date.now()))
  }
  const storeAll = () => {
    clearTimeout(timer)
    latest = 0
    const kept = read()
    if (!isEnding) store(member, kept)
  }
  scope?.stop()
  scope = effectScope(true)
  scope.run(() => {
    storeNow = effect(storeAll, { scheduler: wait })
    // What leaves or is answered doesn't wait: the app may end right then.
    watch(countSent, () => storeNow())
    onScopeDispose(() => clearTimeout(timer))
  })
}

/** Stores what is entered from now on, in each session for its member. */
export function storeAlways(entered: Entered): void {
  // An account that the site has yet to make a member of keeps nothing.
  sessionBegins.add(() => $viewer.isKnown() && follow(entered))
  sessionEnds.add(() => {
    storeNow()
    storeNow = () => {}
    scope?.stop()
    entered.begin([])
  })
}

document.addEventListener('visibilitychange', () => document.hidden && storeNow())
// A browser that leaves the page ends its requests first, as if the site hadn't got them.
addEventListener('beforeunload', () => {
  storeNow()
  isEnding = true
  setTimeout(() => {
    isEnding = false
    storeNow()
  }, PAUSE)
})

/**
 * For what lies over the app without hiding it, as an iPhone's camera does: the phone may end the app meanwhile. It's
 * stored once whoever calls this has noted that something is coming.
 */
export const storeEntered = (): void => queueMicrotask(() => storeNow())
