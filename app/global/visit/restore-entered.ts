import {
  computed,
  type ComputedRef,
  effect,
  type EffectScope,
  effectScope,
  onScopeDispose,
  shallowReactive,
  watch,
} from 'vue'
import { storage } from '@/global/device/storage'
import { isPhotoBack } from '@/global/device/taken-photo'
import { $modal } from '@/global/dialog/modal'
import { t } from '@/global/language/language'
import { cutText, escapeHTML, readWords } from '@/global/text/markup'
import { sessionBegins, sessionEnds } from '@/global/session/session'
import { $viewer } from '@/global/session/viewer'
import { allPicked, isPicking } from './picks'

/*
 * What the member was entering belongs to its place: an address, a window there, or a thing. When its box has closed, it
 * waits for the next one at this place, photos included, and goes there as soon as that is open and still empty. What is
 * on its way to the site does so only once that has refused it.
 *
 * A second after the last letter it's also stored. So all but the photos outlasts the app and the session. If the site's
 * answer never came, the member reads that it may have arrived.
 */

/** For `write`: the choice of who may see a text is gone, and nobody else gets to see that. The member still reads it. */
export class NotOffered extends Error {}

/** What holds something that lasts. */
export interface LastingBox {
  /** Finds it again: the same for the same thing, and for nothing else. */
  place: string
  /** Undefined if there is nothing to keep. It's kept as JSON, and never holds a password. */
  read: () => unknown
  /**
   * Puts back all of it. What no longer fits throws before anything has changed. It comes as JSON keeps it, with null for a
   * file of the device once the app has ended.
   */
  write: (entered: any) => void
  isOnItsWay?: () => boolean
  /** It changes something that the site has: what is on its way is newer than that. */
  isChange?: () => boolean
  /** The words by which the member knows it again, where they don't see it at once. */
  getWords?: () => string
  /** Runs once it has moved on to another box for good. */
  forget?: () => void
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

/** Also one that has closed, or was there when the last run or session ended. */
type AnyBox = Pick<LastingBox, 'place' | 'isOnItsWay' | 'forget'>
type Content = Pick<ComputedRef<Kept | undefined>, 'value'>
/** What is in each: it's read again only after it has changed. */
const contents = shallowReactive(new Map<AnyBox, Content>())
/** Those of them that have closed, or were there when the last run ended. */
const left = shallowReactive(new Set<AnyBox>())
/** Those that have closed while a photo was still being read: it may be theirs, and then all of it moves on together. */
const picking = shallowReactive(new Set<AnyBox>())

/** After an update of the app or the site, what was written may fit nowhere any more. The member still reads it. */
export function tellHomeless(entered: unknown): void {
  const texts: string[] = []
  JSON.stringify([entered], (_name, part) => {
    // What has no blank is an id, or hardly worth it.
    if (typeof part === 'string' && /\S\s+\S/.test(part)) texts.push(readWords(part))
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

function keep({ place, read, isOnItsWay }: LastingBox): Kept | undefined {
  const text = JSON.stringify(read())
  return text === undefined
    ? undefined
    : { place, text, isOnItsWay: !!isOnItsWay?.(), lacksFile: false, time: Date.now() }
}

/** Beyond the end of the app nothing is left of a photo alone. */
function toStored(kept: Kept): Kept[] {
  const { text = 'null', lacksFile } = writeLasting(JSON.parse(kept.text))
  return text === 'null' ? [] : [{ ...kept, text, lacksFile: kept.lacksFile || lacksFile }]
}

/** The closed box in which something waits there. */
const findLeft = ({ place, isChange }: Pick<LastingBox, 'place' | 'isChange'>): AnyBox | undefined =>
  [...left].find(
    other =>
      other.place === place &&
      !picking.has(other) &&
      contents.get(other)!.value &&
      // A file would go out twice.
      (!other.isOnItsWay?.() ||
        (isChange?.() && !writeLasting(JSON.parse(contents.get(other)!.value!.text)).lacksFile)),
  )

function forget(box: AnyBox): void {
  left.delete(box)
  contents.delete(box)
}

/** Answers what it has put back, if it still fits. */
function putBack(box: LastingBox, other: AnyBox): Kept | undefined {
  const kept = contents.get(other)!.value!
  const lacksFile = kept.lacksFile && !isPhotoBack()
  forget(other)
  if (!other.isOnItsWay?.()) other.forget?.()
  try {
    box.write(JSON.parse(kept.text))
  } catch (error) {
    console.warn(box.place, error)
    if (error instanceof NotOffered)
      void $modal.alert(
        t('Who may see this can no longer be chosen as before. Your text was: “%s”', escapeHTML(error.message)),
      )
    else tellHomeless(JSON.parse(kept.text))
    return
  }
  const words = cutText(readWords(box.getWords?.()), 60)
  if (kept.isOnItsWay && !other.isOnItsWay?.())
    void $modal.alert(
      words
        ? t('“%s” was being sent when the app or your session ended. It may have arrived already.', escapeHTML(words))
        : t('This was being sent when the app or your session ended. It may have arrived already.'),
    )
  if (lacksFile) void $modal.alert(t('What you entered is here again, but its photo or video is missing.'))
  return kept
}

/**
 * Keeps what is in a box also when that has closed, and puts in what waits at its place. To be called when the box opens.
 * The function that it answers closes it. For what belongs to a screen, `keepEntered` does it.
 */
export function outlast(box: LastingBox): () => void {
  let back: Kept | undefined
  /** How it reads then: perhaps not as it was stored. */
  let first: string | undefined
  /** The box out of which it has come, if it's on its way to the site from there. */
  let sender: { box: AnyBox; content: Content } | undefined
  const content = computed(() => {
    const now = keep(box)
    first ??= now?.text
    // Until the member changes or sends it, what they have read about it holds.
    if (now?.text !== first || now?.isOnItsWay) back = undefined
    return back && now ? { ...back, text: now.text } : now
  })
  const take = (other?: AnyBox) => {
    if (!other || box.read() !== undefined) return
    first = undefined
    sender = other.isOnItsWay?.() ? { box: other, content: contents.get(other)! } : undefined
    back = putBack(box, other)
  }
  contents.set(box, content)
  left.delete(box)
  const stop = watch(() => (contents.has(box) ? findLeft(box) : undefined), take, { immediate: true })
  return () => {
    stop()
    if (isPicking()) {
      picking.add(box)
      const end = () => picking.delete(box)
      void allPicked().then(end, end)
    }
    if (!contents.has(box)) return
    left.add(box)
    // Whoever has only looked at it, and gone back, still needs it if the site refuses it.
    if (sender?.box.isOnItsWay?.() && box.read() === undefined) {
      contents.set(sender.box, sender.content)
      left.add(sender.box)
    } else sender?.box.forget?.()
  }
}

/** For what leads to a form with something new for it: the member goes on with what waits there. */
export const isBegun = (address: string): boolean =>
  [...left].some(({ place }) => place.startsWith(`${address} `) && findLeft({ place }))

/** For the first of several screens that lead to one thing: the address below its own where the member has begun. */
export const findBegun = (address: string): string | undefined =>
  [...left].find(({ place }) => place.startsWith(`${address}/`) && findLeft({ place }))?.place.split(' ')[0]

/** What a link has left behind in the windows over the screen at this address. */
export const findInWindows = (address: string): { entered: unknown; forget: () => void }[] =>
  [...left].flatMap(box => {
    const { value } = contents.get(box)!
    // Boxes of the screen itself stand in no window: nothing is between the two spaces.
    return value && box.place.startsWith(`${address} `) && box.place[address.length + 1] !== ' '
      ? { entered: JSON.parse(value.text), forget: () => forget(box) }
      : []
  })

/** Whether a photo or a video would be lost with the session. */
export const holdsFile = (): boolean =>
  [...contents.values()].some(({ value }) => value && writeLasting(JSON.parse(value.text)).lacksFile)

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

function forgetAll(): void {
  left.clear()
  contents.clear()
}

/** A letter only starts the time anew: all that was entered is read once the member pauses. */
function follow(): void {
  const member = String($viewer.get('iUserId') ?? '')
  forgetAll()
  for (const value of getFresh(readStored()[member])) {
    const box = { place: value.place }
    contents.set(box, { value })
    left.add(box)
  }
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
    const isOver = (box: AnyBox) => !picking.has(box) && !contents.get(box)!.value && !box.isOnItsWay?.()
    for (const box of left) if (isOver(box)) forget(box)
    const kept = [...contents.values()].flatMap(({ value }) => value ?? [])
    if (!isEnding) store(member, kept.flatMap(toStored))
  }
  const countSent = () => [...contents.keys()].filter(({ isOnItsWay }) => isOnItsWay?.()).length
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
  forgetAll()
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
