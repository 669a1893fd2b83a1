import { hasInjectionContext, inject, type InjectionKey, onScopeDispose, shallowReactive, watch } from 'vue'
import { $modal } from '@/global/dialog/modal'
import { findInWindows, holdsFile, isDeviceFile, type LastingBox, persistInput } from './restore-entered'
import { visits, whileOpen } from './while-open'

/*
 * What the member has entered stays until the site has it.
 *
 * When a link, the menu or a notification leads away from a form, every word and every choice waits at its address, and
 * is there again as soon as the member opens that. So it is with what was entered in a window, wherever it was closed
 * from. Only "Cancel" and going back drop what was entered, and the member is asked first if that is more than a few
 * words, or a photo. What is already on its way to the site is kept even then, because the site may refuse it. Until then
 * its address opens an empty form, for the next one. `restore-entered.ts` sees to all that, also when the app has ended.
 * What belongs to a thing, and not to a screen, is a `Draft`: `draft.ts`.
 */

/** A form, a text box or a choice that the member makes. Only changes of what it holds, or its texts, count as entered. */
interface Box extends Pick<LastingBox, 'read' | 'write' | 'isOnItsWay' | 'isChange'> {
  /** Tells it apart from all else on its screen, or in its window. */
  name: string
  /** What `write` needs, if that's more than `read` answers. Undefined if there is nothing to keep. */
  store?: () => unknown
  /** False until it has loaded: only then something can be put back. */
  isReady?: () => boolean
}

/** With the visit of the screen that it's on. */
interface Holder extends Required<Pick<Box, 'read' | 'isOnItsWay'>> {
  visit?: number
  /** That of its screen. */
  address: string
  appWindow?: WindowName
  /** What the site has of it, or what it began with. */
  saved?: string
  markSaved: () => void
  /** The fields that were sent, or have come back: nobody knows what the site has of them. */
  unsure: string[]
  isOpen?: boolean
  /** The member has gone back: what still arrives after that isn't for the next one either. */
  isDropped?: boolean
}

interface Entered {
  /** What it holds now is on the site, or was filled in by the app. From here on only changes count as entered. */
  markSaved: () => void
  isUnsaved: () => boolean
  /** The site has it. Who returns to the old choice while another one is on its way has something to save. */
  isSaved: () => boolean
  /** For what holds an object: the fields of which the site has something else, or may have. */
  getChanged: () => string[]
  /** Only these fields were filled in again. */
  markRenewed: (fields: string[]) => void
}

/** A window over the screen. Its name says what it's for, and with what it was opened: no two have the same by chance. */
export interface WindowName {
  getName: () => string
}
export const windowKey: InjectionKey<WindowName> = Symbol()

const holders = new Set<Holder>()

/**
 * Keeps what is entered in a text box. Forms do this by themselves.
 *
 *     keepEntered({
 *       name: 'message',
 *       read: () => text.value,
 *       write: entered => (text.value = entered),
 *       isOnItsWay: () => vm.isProcessing,
 *     })
 */
export function keepEntered(box: Box): Entered {
  const { name, read, write, store = read, isReady = () => true, isOnItsWay = () => false } = box
  const appWindow = hasInjectionContext() ? inject(windowKey, undefined) : undefined
  const markSaved = () => {
    holder.saved = toComparable(read())
    holder.unsure = []
    queueMicrotask(open)
  }
  const holder: Holder = shallowReactive({ read, isOnItsWay, markSaved, unsure: [], address: '', appWindow })
  holders.add(holder)
  onScopeDispose(() => holders.delete(holder), true)
  const addSentFields = () => void (holder.unsure = getChanged(holder))
  watch(isOnItsWay, isSent => isSent && addSentFields(), { flush: 'sync' })

  const lasting: LastingBox = {
    place: '',
    read: () => (isEntered(holder) && (holder.isOpen || !holder.isDropped) ? store() : undefined),
    write(entered: unknown) {
      const now = read()
      // After an update of the app it may hold something else.
      if (store === read && now !== undefined && getShape(entered) !== getShape(now)) throw new Error('It has changed')
      write(entered)
      addSentFields()
    },
    isOnItsWay,
    // Nobody can go on from the old state of a text until its change has arrived.
    isChange: box.isChange ?? (() => getTexts(readSaved(holder)).length > 0),
    // The screen may still be there, on the way back.
    forget: markSaved,
  }
  let close: (() => void) | undefined
  const open = () => {
    if (holder.isOpen && isReady()) close ??= persistInput(lasting)
  }
  whileOpen(() => {
    Object.assign(holder, { isOpen: true, isDropped: false })
    // Only now: what has come late may have been set up while another screen was open.
    if (!lasting.place) {
      Object.assign(holder, { address: location.hash, visit: visits.value[0] })
      lasting.place = [holder.address, appWindow?.getName() ?? '', name].join(' ')
    }
    // Once whoever has called this is complete.
    queueMicrotask(open)
    return () => {
      holder.isOpen = false
      close?.()
      close = undefined
    }
  })
  return {
    markSaved,
    isUnsaved: () => isEntered(holder),
    isSaved: () => !getChanged(holder).length,
    getChanged: () => getChanged(holder),
    markRenewed(fields) {
      const now = toFields(read())
      holder.saved = toComparable({
        ...readSaved(holder),
        ...Object.fromEntries(fields.map(name => [name, now[name]])),
      })
    },
  }
}

const getShape = (value: unknown) => (Array.isArray(value) ? 'list' : typeof value)
const toComparable = (value: unknown) => JSON.stringify([value])
const toFields = (value: any): Record<string, unknown> => (value && typeof value === 'object' ? value : { value })
const readSaved = ({ saved = '[{}]' }: Holder) => toFields(JSON.parse(saved)[0])

function getChanged(holder: Holder, unsure = holder.unsure): string[] {
  const [before, now] = [readSaved(holder), toFields(holder.read())]
  const isSame = (name: string) => toComparable(now[name]) === toComparable(before[name])
  return Object.keys({ ...before, ...now }).filter(name => unsure.includes(name) || !isSame(name))
}

/** All texts in a value, however deep. */
function getTexts(value: unknown): string[] {
  const texts: string[] = []
  JSON.stringify([value], (_name, part) => {
    if (part && typeof part === 'string') texts.push(part)
    return part
  })
  return texts
}

const isEntered = (holder: Holder) =>
  holder.saved === undefined ? getTexts(holder.read()).length > 0 : getChanged(holder, []).length > 0

/** So many characters are dropped without a question: about a line. */
const MOST_LOST = 40

const isAddress = (text: string) => /^\w+:\S*$/.test(text)

const getAdded = ({ read, saved = '' }: Holder) =>
  getTexts(read()).filter(text => !saved.includes(JSON.stringify(text)))

/** What a link has left in the windows of a form goes with the form. Other screens have nothing to cancel. */
const findInItsWindows = ({ address, appWindow }: Holder) => (appWindow ? [] : findInWindows(address))

function needsQuestion(holder: Holder): boolean {
  if (holder.isOnItsWay()) return false
  const added = [...getAdded(holder), ...findInItsWindows(holder).flatMap(({ entered }) => getTexts(entered))]
  const words = added.filter(text => !isAddress(text))
  // What the camera took may be nowhere else.
  return added.some(isDeviceFile) || words.join('').length > MOST_LOST
}

/** Those of the open screen, or of a window over it. */
const getHolders = (appWindow?: WindowName) =>
  [...holders].filter(holder => holder.visit === visits.value[0] && (!appWindow || holder.appWindow === appWindow))

export const hasEntered = (): boolean => getHolders().some(isEntered)

/** Lets go of what the open screen holds, or a window over it. The site may still refuse what is on its way. */
export function dropEntered(appWindow?: WindowName): void {
  for (const holder of getHolders(appWindow)) {
    if (holder.isOnItsWay()) continue
    holder.markSaved()
    holder.isDropped = true
    for (const { forget } of findInItsWindows(holder)) forget()
  }
}

/** The same before the member goes back or closes a window. Asks them first, if need be. */
export async function confirmLeave(appWindow?: WindowName): Promise<boolean> {
  const isAgreed =
    !getHolders(appWindow).some(needsQuestion) ||
    (await $modal.ask('Leave without saving? What you have entered will be lost.'))
  if (isAgreed) dropEntered(appWindow)
  return isAgreed
}

/** To be asked before the session ends. Begun texts are there again after it, but no photos. */
export const confirmSignOut = async (): Promise<boolean> =>
  !holdsFile() || $modal.ask('The photos and videos that you have picked, but not sent, will be lost.')
