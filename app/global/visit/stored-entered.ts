import { effect, type EffectScope, effectScope, onScopeDispose, watch } from 'vue'
import { storage } from '@/global/device/storage'
import { $viewer } from '@/global/session/viewer'
import { isDeviceFile, PENDING_FILE } from './nested-texts'

/*
 * Stores on the phone what members are entering, so that it survives the end of the app and of the session.
 * `restore-entered.ts` decides what is stored, and puts it back.
 */

/** The content of one form, text box or selection, as it's stored. */
export interface Kept {
  /** What it belongs to, such as the address of a form. It's put back into the next input with the same `place`. */
  place: string
  /** What was entered, as JSON. */
  text: string
  /** The request with it was pending when this was stored, so the site may have it. */
  isOnItsWay: boolean
  /** The text was sent before, and the site may have it, at least in part. Older versions of the app haven't stored this. */
  isUnsure?: boolean
  /** A video was left out, because the phone may have deleted its file by the next start, or a photo is gone. */
  lacksFile: boolean
  time: number
}

/** All inputs of the app, as `restore-entered.ts` provides them. */
export interface StoredSource {
  /** Called with what the member had entered before, when their session begins. */
  replaceAll: (stored: Kept[]) => void
  /** Returns all that is to be stored. It runs in a Vue effect, so any change of what it reads leads to another call. */
  read: () => Kept[]
  /** How many forms and texts are being sent. */
  countSent: () => number
}

const STORED_KEY = 'entered'
/** Three months, because some members open the app only every few weeks, and must still find a message that wasn't sent. */
const MAX_AGE = 90 * 24 * 3600_000
const PAUSE = 1000
/** Text is stored at least this often, because dictation can go on for minutes without a pause. */
const LONGEST_WAIT = 10_000

/** Returns what all members on this phone have entered, by their ids. */
const readTextsByMember = () => storage.getRecord<Record<string, unknown>>(STORED_KEY) ?? {}
const withoutExpired = (kept: unknown): Kept[] =>
  Array.isArray(kept) ? kept.filter(({ time }: Kept) => Date.now() - time < MAX_AGE) : []
const readMemberTexts = (member: string) => withoutExpired(readTextsByMember()[member])

/**
 * The addresses of photos that were picked before the app was started, by the end of their old address, which stays the
 * same: "#/1790000000000.jpg". `kept-photos.ts` fills this.
 */
export const keptPhotos = new Map<string, string>()

/** Returns the texts of all members as JSON. */
export const readStoredTexts = (): string => storage.get(STORED_KEY) ?? ''

/** Loads these photos. To be called before the session begins that was open when the app was closed. */
export async function loadKeptPhotos(): Promise<void> {
  const needsPhotos = readStoredTexts().includes('blob:')
  if (!needsPhotos) return
  const loading = import('./kept-photos').then(({ copies }) => copies).catch(console.warn)
  // The app must start even if the phone doesn't answer.
  const timeout = new Promise(done => setTimeout(done, 2000))
  await Promise.race([loading, timeout])
}

const findPhotoName = (file: string) => /^blob:.*(#.+)/.exec(file)?.[1]
/** Shortens a photo's address to "blob:#/1790000000000.jpg", because the rest differs in each tab of a browser. */
function toStoredAddress(file: string): string | undefined {
  const name = findPhotoName(file)
  return name && `blob:${name}`
}

/** Turns a value into JSON, with null in place of each file on the phone for which `toAddress` returns nothing. */
export function toJsonWithoutFiles(
  value: unknown,
  toAddress: (file: string) => string | undefined = () => undefined,
): { text: string; lacksFile: boolean } {
  let lacksFile = false
  const replaceFile = (_name: string, part: unknown) => {
    if (typeof part !== 'string' || !isDeviceFile(part) || part === PENDING_FILE) return part
    const address = toAddress(part)
    lacksFile ||= !address
    return address ?? null
  }
  return { text: JSON.stringify(value, replaceFile), lacksFile }
}

function replaceFiles(kept: Kept, toAddress: (file: string) => string | undefined): Kept {
  const { text, lacksFile } = toJsonWithoutFiles(JSON.parse(kept.text), toAddress)
  return { ...kept, text, lacksFile: kept.lacksFile || lacksFile }
}
/** Gives photos the addresses that they have since the start of the app. */
const withKeptPhotos = (kept: Kept) => replaceFiles(kept, file => keptPhotos.get(findPhotoName(file) ?? ''))
/** Leaves out everything but photos and texts. Returns an empty list if there was nothing else. */
function toStored(kept: Kept): Kept[] {
  const stored = replaceFiles(kept, toStoredAddress)
  const isEmpty = stored.text === 'null'
  return isEmpty ? [] : [stored]
}

/** Replaces what is stored for this member, and for nobody else. If the storage is full, the longest texts are left out. */
export function storeMemberTexts(member: string, kept: Kept[]): void {
  const all = Object.entries({ ...readTextsByMember(), [member]: kept })
    .map(([id, texts]) => [id, withoutExpired(texts)] as const)
    .filter(([, texts]) => texts.length)
  if (!all.length) return storage.remove(STORED_KEY)
  const isStored = storage.setRecord(STORED_KEY, Object.fromEntries(all))
  if (isStored || !kept.length) return
  const longest = Math.max(...kept.map(({ text }) => text.length))
  storeMemberTexts(
    member,
    kept.filter(({ text }) => text.length < longest),
  )
}

/** What this page has found in the storage, or has put there, as JSON. Anything else comes from other tabs of a browser. */
let knownTexts: string[] = []
const isKnown = (kept: Kept) => knownTexts.includes(JSON.stringify(kept))

/** Replaces what this tab has stored for the member. What other tabs of a browser have stored since stays. */
function storeTabTexts(member: string, kept: Kept[]): void {
  const stored = readMemberTexts(member)
  const storedJson = stored.map(text => JSON.stringify(text))
  // Another tab has deleted this text, for example because the member has sent it there.
  const isDeleted = (text: Kept) => isKnown(text) && !storedJson.includes(JSON.stringify(text))
  const own = kept.filter(text => !isDeleted(text))
  const isOwn = ({ place, text }: Kept) => own.some(other => other.place === place && other.text === text)
  const others = stored.filter(text => !isKnown(text) && !isOwn(text))
  knownTexts = own.map(text => JSON.stringify(text))
  storeMemberTexts(member, [...own, ...others])
}

let scope: EffectScope | undefined
let isPageClosing = false
let storeNow = () => {}

/** Restores what the current member had entered before, and stores what they enter. */
export function startStoring({ replaceAll, read, countSent }: StoredSource): void {
  const member = String($viewer.get('iUserId') ?? '')
  const stored = readMemberTexts(member)
  knownTexts = stored.map(text => JSON.stringify(text))
  replaceAll(stored.map(withKeptPhotos))
  let timer: ReturnType<typeof setTimeout> | undefined
  let deadline = 0
  // `read` is slow for long texts. So a letter only restarts the timer, and `read` runs once the member pauses.
  const storeLater = () => {
    deadline ||= Date.now() + LONGEST_WAIT
    clearTimeout(timer)
    timer = setTimeout(storeNow, Math.min(PAUSE, deadline - Date.now()))
  }
  const store = () => {
    clearTimeout(timer)
    deadline = 0
    // Read even if nothing is stored now. Otherwise Vue wouldn't notice later changes.
    const kept = read().flatMap(toStored)
    if (!isPageClosing) storeTabTexts(member, kept)
  }
  scope?.stop()
  scope = effectScope(true)
  scope.run(() => {
    // Calls `store` now, and `storeLater` after each change of what `store` has read. Returns a function that calls `store`.
    storeNow = effect(store, { scheduler: storeLater })
    // When a request begins or ends, everything is stored at once, because the member may close the app right then.
    watch(countSent, () => storeNow())
    onScopeDispose(() => clearTimeout(timer))
  })
}

export const storeEnteredNow = (): void => storeNow()
document.addEventListener('visibilitychange', () => document.hidden && storeNow())
// When a browser leaves the page, it first aborts all requests. The texts in them would then be stored as not sent. So
// nothing more is stored from here on, unless the page is still there after a moment.
addEventListener('beforeunload', () => {
  storeNow()
  isPageClosing = true
  setTimeout(() => {
    isPageClosing = false
    storeNow()
  }, PAUSE)
})

/**
 * Stores what was entered without waiting for a pause. To be called before something opens over the app without hiding it,
 * such as an iPhone's camera: the phone may end the app meanwhile. It's a microtask, so the caller can still add to what is
 * stored, for example that a photo is being taken.
 */
export const storeEntered = (): void => queueMicrotask(() => storeNow())
