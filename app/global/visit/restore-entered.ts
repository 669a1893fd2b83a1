import {
  computed,
  type ComputedRef,
  effect,
  type EffectScope,
  effectScope,
  onScopeDispose,
  reactive,
  shallowReactive,
  shallowRef,
  watch,
} from 'vue'
import { storage } from '@/global/device/storage'
import { isPhotoBack } from '@/global/device/taken-photo'
import { $modal } from '@/global/dialog/modal'
import { t } from '@/global/language/language'
import { cutText, escapeHTML, plainText } from '@/global/text/markup'
import { $globalData } from '@/global/session/global-data'
import { sessionBegins, sessionEnds } from '@/global/session/session'
import { $viewer } from '@/global/session/viewer'

/*
 * What the member was entering outlasts the app and the session. It's stored a second after the last letter, and is
 * there again when the same member opens its place the next time. What the site has taken is forgotten at once; if its
 * answer never came, the member reads that it may have arrived.
 */

/** For `write`: the choice of who may see a text is gone, and nobody else gets to see that. The member still reads it. */
export class NotOffered extends Error {}

interface Outlasting {
  /** Finds it again: the same for the same thing, and for nothing else. */
  place: string
  /** Undefined if there is nothing to keep. It's stored as JSON, and never holds a password. */
  read: () => unknown
  /**
   * Puts back all of it. What no longer fits throws before anything has changed. `isUnderWay`: it was sent a moment ago,
   * and shows only because it's newer than what the site has.
   */
  write: (entered: any, isUnderWay: boolean) => void
  isOnItsWay?: () => boolean
  /** It changes something that the site has: what is on its way is newer than that. */
  isChange?: () => boolean
  /** The words by which the member knows it again, where they don't see it at once. */
  getWords?: () => string
}

interface Kept {
  place: string
  /** What was entered, as JSON. */
  text: string
  isOnItsWay: boolean
  /** A file of the device was a part of it: nobody can say whether that's still there. */
  lacksFile: boolean
  time: number
}

const KEY = 'entered'
/** Nobody knows any more what they began so long ago. */
const LONGEST = 7 * 24 * 3600_000
const PAUSE = 1000
/** Who dictates may not pause for minutes. */
const LONGEST_WAIT = 10_000
const DEVICE_FILE = /^(?:blob:|file:\/\/|content:\/\/|capacitor:\/\/|data:\w+\/)\S*$|^\S+\/_capacitor_\w+_\/\S+$/

export const isDeviceFile = (text: string): boolean => DEVICE_FILE.test(text)

/** What is stored of each: it's read again only after it has changed. */
const boxes = shallowReactive(new Map<Outlasting, ComputedRef<Kept | undefined>>())
/** What has no box: its place hasn't opened since the last run or session, or has closed while it was on its way. */
const left = shallowRef<Kept[]>([])
/** The latter. */
const awaited = new Set<Kept>()

/** After an update of the app or the site, what was written may fit nowhere any more. The member still reads it. */
export function tellHomeless(entered: unknown): void {
  const texts: string[] = []
  JSON.stringify([entered], (_name, part) => {
    // What has no blank is an id, or hardly worth it.
    if (typeof part === 'string' && /\S\s+\S/.test(part)) texts.push(plainText(part))
    return part
  })
  if (texts.length) void $modal.alert(t('This can no longer be entered here: “%s”', escapeHTML(texts.join(' '))))
}

/** As JSON, with null in the place of each file of the device. */
export function writeLasting(value: unknown): { text?: string; lacksFile: boolean } {
  let lacksFile = false
  const leaveOutFiles = (_name: string, part: unknown) => {
    if (typeof part !== 'string' || !isDeviceFile(part)) return part
    lacksFile = true
    return null
  }
  return { text: JSON.stringify(value, leaveOutFiles), lacksFile }
}

function keep({ place, read, isOnItsWay }: Outlasting): Kept | undefined {
  const { text, lacksFile } = writeLasting(read())
  return text === undefined ? undefined : { place, text, isOnItsWay: !!isOnItsWay?.(), lacksFile, time: Date.now() }
}

/** Answers what it has put back, if anything. */
function putBack(box: Outlasting): Kept | undefined {
  const { place, write, getWords, isChange } = box
  const kept = left.value.find(other => other.place === place && (!awaited.has(other) || isChange?.()))
  if (!kept) return
  const isUnderWay = awaited.has(kept)
  const lacksFile = kept.lacksFile && !isPhotoBack()
  if (!isUnderWay) left.value = left.value.filter(other => other !== kept)
  try {
    write(JSON.parse(kept.text), isUnderWay)
    if (isUnderWay) return
  } catch (error) {
    console.warn(place, error)
    if (error instanceof NotOffered)
      void $modal.alert(
        t('Who may see this can no longer be chosen as before. Your text was: “%s”', escapeHTML(error.message)),
      )
    else tellHomeless(JSON.parse(kept.text))
    return
  }
  const words = cutText(getWords?.(), 60)
  if (kept.isOnItsWay)
    void $modal.alert(
      words
        ? t('“%s” was being sent when the app or your session ended. It may have arrived already.', escapeHTML(words))
        : t('This was being sent when the app or your session ended. It may have arrived already.'),
    )
  if (lacksFile) void $modal.alert(t('What you entered is here again, but its photo or video is missing.'))
  return kept
}

/**
 * Keeps something beyond the end of the app, and brings it back if that has happened. The function that it answers ends
 * this. For what belongs to a screen, `keepEntered` does it.
 */
export function outlast(box: Outlasting): () => void {
  let back = putBack(box)
  /** How it reads then: perhaps not as it was stored. */
  let first: string | undefined
  const kept = computed(() => {
    const now = keep(box)
    first ??= now?.text
    // Until the member changes or sends it, what they have read about it holds.
    if (now?.text !== first || now?.isOnItsWay) back = undefined
    return back && now ? { ...back, text: now.text } : now
  })
  boxes.set(box, kept)
  return () => {
    if (boxes.delete(box) && kept.value && box.isOnItsWay?.()) awaitAnswer(box, kept.value)
  }
}

/**
 * The same for what belongs to a thing and not to a screen: answers whoever asks for it the same object, which is `start`
 * at first.
 */
export function shareEntered<T extends object>(
  place: string,
  start: T,
  getBox: (entered: T) => Omit<Outlasting, 'place'>,
): T {
  const known = $globalData.get<T>(place)
  if (known) return known
  const entered = reactive(start) as T
  $globalData.set(place, entered)
  outlast({ place, ...getBox(entered) })
  return entered
}

/** The site may still refuse it: then it's there again when its place opens next. */
function awaitAnswer(box: Outlasting, kept: Kept): void {
  awaited.add(kept)
  left.value = [...left.value, kept]
  const end = () => {
    if (!awaited.delete(kept)) return
    const refused = keep(box)
    left.value = left.value.flatMap(other => (other === kept ? (refused ?? []) : other))
    storeNow()
  }
  watch(() => !!box.isOnItsWay?.(), end, { once: true })
}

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

let scope: EffectScope | undefined
let isEnding = false
let storeNow = () => {}

/** A letter only starts the time anew: all that was entered is read once the member pauses. */
function follow(): void {
  const member = String($viewer.get('iUserId') ?? '')
  boxes.clear()
  awaited.clear()
  left.value = getFresh(readStored()[member])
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
    const kept = [...left.value, ...[...boxes.values()].flatMap(({ value }) => value ?? [])]
    if (!isEnding) store(member, kept)
  }
  const countSent = () => [...boxes.keys()].filter(({ isOnItsWay }) => isOnItsWay?.()).length
  scope?.stop()
  scope = effectScope(true)
  scope.run(() => {
    storeNow = effect(storeAll, { scheduler: wait })
    // What leaves or is answered doesn't wait: the app may end right then.
    watch(countSent, () => storeNow())
    onScopeDispose(() => clearTimeout(timer))
  })
}

function end(): void {
  storeNow()
  storeNow = () => {}
  scope?.stop()
  boxes.clear()
  awaited.clear()
  left.value = []
}

// An account that the site has yet to make a member of keeps nothing.
sessionBegins.add(() => $viewer.isKnown() && follow())
// Whoever keeps something has loaded this file first, and so lets go of it only after this.
sessionEnds.add(end)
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
