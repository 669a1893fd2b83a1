import { watch } from 'vue'
import { storage } from '@/global/device/storage'
import { $modal } from '@/global/dialog/modal'
import { t } from '@/global/language/language'
import { cutText, escapeHTML } from '@/global/text/markup'
import { $session, sessionEnds } from '@/global/session/session'

/*
 * A phone may end the app while another one is open, such as the camera. What the member was entering then is there
 * again when they open its place the next time: texts and choices together, or nothing of both. What the site has
 * answered meanwhile is forgotten; if its answer never came, the member reads that it may have arrived.
 */

export interface Outlasting {
  /** Finds it again: the same for the same thing, and for nothing else. */
  place: string
  /** Undefined if there is nothing to keep. It's stored as JSON, and never holds a password. */
  read: () => unknown
  /** Puts back all of it. What no longer fits throws before anything has changed. */
  write: (entered: any) => void
  isOnItsWay?: () => boolean
  /** The words by which the member knows it again, where they don't see it at once. */
  getWords?: () => string
}

interface Kept {
  place: string
  entered: unknown
  isOnItsWay: boolean
  /** A file of the device was a part of it: nobody can say whether that's still there. */
  lacksFile: boolean
  time: number
}

const KEY = 'entered'
/** Nobody knows any more what they began so long ago. */
const LONGEST = 7 * 24 * 3600_000
const DEVICE_FILE = /^(?:blob:|file:\/\/|content:\/\/|capacitor:\/\/|data:\w+\/)\S*$|^\S+\/_capacitor_\w+_\/\S+$/

const all = new Set<Outlasting>()
/** Those of the last run whose place hasn't opened yet. */
let left: Kept[] = []

/** As JSON, with null in the place of each file of the device. */
export function writeLasting(value: unknown): { text?: string; lacksFile: boolean } {
  let lacksFile = false
  const leaveOutFiles = (_name: string, part: unknown) => {
    if (typeof part !== 'string' || !DEVICE_FILE.test(part)) return part
    lacksFile = true
    return null
  }
  return { text: JSON.stringify(value, leaveOutFiles), lacksFile }
}

function keep({ place, read, isOnItsWay }: Outlasting): Kept[] {
  const { text, lacksFile } = writeLasting(read())
  if (text === undefined) return []
  return [{ place, entered: JSON.parse(text), isOnItsWay: !!isOnItsWay?.(), lacksFile, time: Date.now() }]
}

function store(kept: Kept[]): void {
  if (kept.length && $session.isOpen()) storage.setRecord(KEY, kept)
  else storage.remove(KEY)
}

function putBack({ place, write, getWords }: Outlasting): void {
  const kept = left.find(other => other.place === place)
  if (!kept) return
  left = left.filter(other => other !== kept)
  store(left)
  try {
    write(kept.entered)
  } catch (error) {
    return console.warn(place, error)
  }
  const words = cutText(getWords?.(), 60)
  if (kept.isOnItsWay)
    void $modal.alert(
      words
        ? t('The app ended while “%s” was being sent. It may have arrived already.', escapeHTML(words))
        : t('The app ended while this was being sent. It may have arrived already.'),
    )
  if (kept.lacksFile) void $modal.alert(t('What you entered is here again, but its photo or video is missing.'))
}

/**
 * Keeps something beyond the end of the app, and brings it back if that has happened. The function that it answers ends
 * this. For what belongs to a screen, `keepEntered` does it.
 */
export function outlast(box: Outlasting): () => void {
  all.add(box)
  putBack(box)
  return () => void all.delete(box)
}

let stop: (() => void) | undefined
const pauses = new Set<Promise<unknown>>()

/** Once the app is back, all is there: it may be sent, and must not come again then. */
function follow(): void {
  stop?.()
  stop = undefined
  // The site may still answer meanwhile.
  if (document.hidden || pauses.size)
    stop = watch(() => [...left, ...[...all].flatMap(keep)], store, { immediate: true })
  else store(left)
}

/** For something that lies over the app without hiding it, as an iPhone's camera does. */
export async function pause<T>(other: Promise<T>): Promise<T> {
  pauses.add(other)
  follow()
  try {
    return await other
  } finally {
    pauses.delete(other)
    follow()
  }
}

export function restoreEntered(): void {
  const isFresh = ({ time }: Kept) => Date.now() - time < LONGEST
  left = $session.isOpen() ? Object.values(storage.getRecord<Kept[]>(KEY) ?? {}).filter(isFresh) : []
  store(left)
  sessionEnds.add(() => {
    all.clear()
    left = []
    storage.remove(KEY)
  })
  document.addEventListener('visibilitychange', follow)
}
