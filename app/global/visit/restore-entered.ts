import { computed, type ComputedRef, shallowReactive, watch } from 'vue'
import { hasRestoredPhoto } from '@/global/device/taken-photo'
import { $modal } from '@/global/dialog/modal'
import { t } from '@/global/language/language'
import { cutText, escapeHTML, readWords } from '@/global/text/markup'
import { waitForPicks, isPicking } from './picks'
import { type Kept, storeAlways } from './stored-entered'

/*
 * What the member was entering belongs to its place: an address, a window there, or a thing. When its box has closed, it
 * waits for the next one at this place, photos included, and goes there as soon as that is open and still empty. What is
 * on its way to the site does so only once that has refused it.
 *
 * A second after the last letter `stored-entered.ts` also stores it. So all but the photos outlasts the app and the
 * session. If the site's answer never came, the member reads that it may have arrived.
 */

/** For `write`: the choice of who may see a text is gone, and nobody else gets to see that. The member still reads it. */
export class AudienceGone extends Error {}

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
export function alertLostText(entered: unknown): void {
  const texts: string[] = []
  JSON.stringify([entered], (_name, part) => {
    // What has no blank is an id, or hardly worth it.
    if (typeof part === 'string' && /\S\s+\S/.test(part)) texts.push(readWords(part))
    return part
  })
  if (texts.length) void $modal.alert(t('This can no longer be entered here: “%s”', escapeHTML(texts.join(' '))))
}

/** As JSON, with null in the place of each file of the device. */
export function toJsonWithoutFiles(value: unknown): { text?: string; lacksFile: boolean } {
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
  const { text = 'null', lacksFile } = toJsonWithoutFiles(JSON.parse(kept.text))
  return text === 'null' ? [] : [{ ...kept, text, lacksFile: kept.lacksFile || lacksFile }]
}

/** The closed box in which something waits there. */
const findLeft = ({ place, isChange }: Pick<LastingBox, 'place' | 'isChange'>): AnyBox | undefined =>
  [...left].find(other => {
    if (other.place !== place || picking.has(other)) return false
    const { value } = contents.get(other)!
    if (!value) return false
    if (!other.isOnItsWay?.()) return true
    // Only who changes the same once more goes on from what is on its way. A file would go out twice.
    return isChange?.() && !toJsonWithoutFiles(JSON.parse(value.text)).lacksFile
  })

function forget(box: AnyBox): void {
  left.delete(box)
  contents.delete(box)
}

/** Answers what it has put back, if it still fits. */
function putBack(box: LastingBox, other: AnyBox): Kept | undefined {
  const kept = contents.get(other)!.value!
  const lacksFile = kept.lacksFile && !hasRestoredPhoto()
  forget(other)
  if (!other.isOnItsWay?.()) other.forget?.()
  try {
    box.write(JSON.parse(kept.text))
  } catch (error) {
    console.warn(box.place, error)
    if (error instanceof AudienceGone)
      void $modal.alert(
        t('Who may see this can no longer be chosen as before. Your text was: “%s”', escapeHTML(error.message)),
      )
    else alertLostText(JSON.parse(kept.text))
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
export function persistInput(box: LastingBox): () => void {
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
      void waitForPicks().then(end, end)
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
export const hasUnsavedForm = (address: string): boolean =>
  [...left].some(({ place }) => place.startsWith(`${address} `) && findLeft({ place }))

/** For the first of several screens that lead to one thing: the address below its own where the member has begun. */
export const findUnsavedForm = (address: string): string | undefined =>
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
  [...contents.values()].some(({ value }) => value && toJsonWithoutFiles(JSON.parse(value.text)).lacksFile)

// Whoever keeps something has loaded this file first, and so lets go of it only after this.
storeAlways({
  begin(stored) {
    left.clear()
    contents.clear()
    for (const value of stored) {
      const box = { place: value.place }
      contents.set(box, { value })
      left.add(box)
    }
  },
  read() {
    const isOver = (box: AnyBox) => !picking.has(box) && !contents.get(box)!.value && !box.isOnItsWay?.()
    for (const box of left) if (isOver(box)) forget(box)
    return [...contents.values()].flatMap(({ value }) => (value ? toStored(value) : []))
  },
  countSent: () => [...contents.keys()].filter(({ isOnItsWay }) => isOnItsWay?.()).length,
})
