import { hasInjectionContext, inject, type InjectionKey, nextTick, onScopeDispose, shallowReactive } from 'vue'
import { $modal } from '@/global/dialog/modal'
import { isDeviceFile, outlast, writeLasting } from './restore-entered'
import { visits } from './while-open'

/*
 * What the member has entered stays until the site has it.
 *
 * When a link, the menu or a notification leads away from a form, its screen is kept as it is, with every word and
 * every choice. The member goes on there as soon as they open its address again. Only "Cancel" and going back drop what
 * was entered, and the member is asked first if that is more than a few words, or a photo. What is already on its way to
 * the site is kept even then, because the site may refuse it. Until then its address opens an empty form, for the next
 * one. All of it outlasts the app itself: `restore-entered.ts`. What belongs to a thing, and not to a screen, is a
 * `Draft`: `draft.ts`.
 */

/** A form, a text box or a choice that the member makes. */
interface Box {
  /** Tells it apart from all else on its screen. */
  name: string
  /** In a window, the same box may be about one thing now and about another the next time. */
  about?: unknown
  /** What it holds. Only changes of it, or its texts, count as entered. */
  read: () => unknown
  /**
   * Puts that back after the phone has ended the app: all of it. What no longer fits throws before anything has changed.
   * It comes as JSON keeps it, with null for a file of the device.
   */
  write: (entered: any) => void
  /** What `write` needs, if that's more than `read` answers. Undefined if there is nothing to keep. */
  store?: () => unknown
  /** False until it has loaded: only then something can be put back. */
  isReady?: () => boolean
  isOnItsWay?: () => boolean
  /**
   * It changes something that the site has. Until that has arrived, nobody can go on from the old state. By default, what
   * began with a text does.
   */
  isChange?: () => boolean
}

/** With the visit of the screen that it's on. */
interface Holder extends Required<Pick<Box, 'read' | 'isOnItsWay' | 'isChange'>> {
  visit: number
  /** The window over the screen that it's in, if any. */
  window?: object
  /** What the site has of it, or what it began with. */
  saved?: string
}

interface Entered {
  /** What it holds now is on the site, or was filled in by the app. From here on only changes count as entered. */
  markSaved: () => void
  isUnsaved: () => boolean
  /** For what holds an object: the fields that hold something else by now. */
  getChanged: () => string[]
  /** Only these fields were filled in again. */
  markRenewed: (fields: string[]) => void
}

export const windowKey: InjectionKey<object> = Symbol()

const holders = new Set<Holder>()
/** The addresses of the screens on which something was entered before a link led away, by their visits. */
const interrupted = new Map<number, string>()
/** The value of `visits` when the member agreed to lose what the open screen holds. */
let agreedToDrop: number[] | undefined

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
  const { name, about, read, write, store = read, isReady = () => true, isOnItsWay = () => false } = box
  const window = hasInjectionContext() ? inject(windowKey, undefined) : undefined
  const isChange = box.isChange ?? (() => getTexts(readSaved(holder)).length > 0)
  const holder: Holder = shallowReactive({ read, isOnItsWay, isChange, visit: visits.value[0]!, window })
  holders.add(holder)

  const place = [location.hash, name, window ? writeLasting(about).text : ''].join(' ')
  const readEntered = () => (isEntered(holder) ? store() : undefined)
  // After an update of the app it may hold something else.
  const putBack = (entered: unknown, isUnderWay: boolean) => {
    const now = read()
    if (store === read && now !== undefined && getShape(entered) !== getShape(now)) throw new Error('It has changed')
    write(entered)
    // What a component was given reads as before until it's drawn.
    if (isUnderWay) void nextTick(markSaved)
  }
  const markSaved = () => {
    holder.saved = toComparable(read())
    queueMicrotask(begin)
  }
  let stop: (() => void) | undefined
  const begin = () => {
    if (!stop && isReady()) stop = outlast({ place, read: readEntered, write: putBack, isOnItsWay, isChange })
  }
  // Once whoever has called this is complete.
  queueMicrotask(begin)
  onScopeDispose(() => {
    holders.delete(holder)
    if (stop) stop()
    else stop = () => {}
  }, true)
  return {
    markSaved,
    isUnsaved: () => isEntered(holder),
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

function getChanged(holder: Holder): string[] {
  const [before, now] = [readSaved(holder), toFields(holder.read())]
  const isSame = (name: string) => toComparable(now[name]) === toComparable(before[name])
  return Object.keys({ ...before, ...now }).filter(name => !isSame(name))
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
  holder.saved === undefined ? getTexts(holder.read()).length > 0 : getChanged(holder).length > 0

/** So many characters are dropped without a question: about a line. */
const MOST_LOST = 40

const isAddress = (text: string) => /^\w+:\S*$/.test(text)

const getAdded = ({ read, saved = '' }: Holder) =>
  getTexts(read()).filter(text => !saved.includes(JSON.stringify(text)))

/** What the camera took may be nowhere else. */
const hasFile = (holder: Holder) => getAdded(holder).some(isDeviceFile)

function needsQuestion(holder: Holder): boolean {
  if (holder.isOnItsWay()) return false
  const words = getAdded(holder).filter(text => !isAddress(text))
  return hasFile(holder) || words.join('').length > MOST_LOST
}

const getHolders = (visit = visits.value[0]) => [...holders].filter(holder => holder.visit === visit)

/** Asks the member, if need be, before going back drops what the open screen holds, or what a window over it does. */
export async function mayLeave(window?: object): Promise<boolean> {
  const left = getHolders().filter(holder => !window || holder.window === window)
  if (agreedToDrop === visits.value || !left.some(needsQuestion)) return true
  const isAgreed = await $modal.ask('Leave without saving? What you have entered will be lost.')
  if (isAgreed && !window) dropEntered()
  return isAgreed
}

/** The same before the session ends. Begun texts are there again after it, but no photos. */
export const mayEndSession = async (): Promise<boolean> =>
  ![...holders].some(hasFile) || $modal.ask('The photos and videos that you have picked, but not sent, will be lost.')

export const hasEntered = (window: object): boolean =>
  [...holders].some(holder => holder.window === window && isEntered(holder))

/** Lets go of what the open screen holds as soon as it's left, without a question. */
export const dropEntered = (): void => void (agreedToDrop = visits.value)

/** Something on its way may not even show yet, such as photos that are still being read. */
const isHeld = (holder: Holder) => isEntered(holder) || holder.isOnItsWay()

/** Notes whether the screen that is being left must stay, for what was entered there. */
export function noteInterrupted(screen: string, isBack: boolean): void {
  const [visit] = visits.value
  const isDropped = isBack || agreedToDrop === visits.value
  const isKept = (holder: Holder) => isHeld(holder) && (!isDropped || holder.isOnItsWay())
  interrupted.delete(visit!)
  if (getHolders().some(isKept)) interrupted.set(visit!, screen)
}

/** The visits whose screens stay for what was entered there. */
export const getInterrupted = (): number[] => [...interrupted.keys()].filter(visit => getHolders(visit).some(isHeld))

/** It has left its form, which is free for the next one. It comes back there if the site refuses it. */
const isSent = (holder: Holder) => holder.isOnItsWay() && !holder.isChange()

/** The visit that goes on when the member opens this screen again. */
export const findInterrupted = (screen: string): number | undefined =>
  getInterrupted().findLast(
    visit => interrupted.get(visit) === screen && getHolders(visit).some(holder => isHeld(holder) && !isSent(holder)),
  )

/** The visit that takes the place of the open one: the site has refused what was entered there, and here is nothing yet. */
export const findRefused = (screen: string): number | undefined =>
  getHolders().some(isHeld) ? undefined : findInterrupted(screen)

/** For the first of several screens that lead to one thing: the address below its own where the member has begun. */
export const findBegun = (address: string): string | undefined =>
  [...interrupted.values()].find(screen => screen.startsWith(`${address}/`) && findInterrupted(screen))

export const forgetInterrupted = (): void => interrupted.clear()
