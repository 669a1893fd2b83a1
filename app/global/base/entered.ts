import { hasInjectionContext, inject, type InjectionKey, onScopeDispose } from 'vue'
import { $modal } from '@/global/dialog/modal'
import { visits } from './while-open'

/*
 * What the member has entered stays until the site has it.
 *
 * When a link, the menu or a notification leads away from a form, its screen is kept as it is, with every word and
 * every choice. The member goes on there as soon as they open its address again. Only "Cancel" and going back drop what
 * was entered, and the member is asked first if that is more than a few words. What is already on its way to the site
 * is kept even then, because the site may refuse it. What the open screen holds outlasts the app itself:
 * `restore-entered.ts`.
 */

/** A form or a text box, with the visit of the screen that it's on. */
interface Holder {
  visit: number
  /** The window over the screen that it's in, if any. */
  window?: object
  read: () => unknown
  isOnItsWay: () => boolean
  /** What the site has of it, or what it began with. */
  saved?: string
}

interface Entered {
  /** What it holds now is on the site, or was filled in by the app. From here on only changes count as entered. */
  markSaved: () => void
  isUnsaved: () => boolean
}

export const windowKey: InjectionKey<object> = Symbol()

const holders = new Set<Holder>()
/** The visits in which something was entered before a link led away, by the address of their screen. */
const interrupted = new Map<string, number>()
/** The value of `visits` when the member agreed to lose what the open screen holds. */
let agreedToDrop: number[] | undefined

/**
 * Keeps what is entered in a text box. Forms do this by themselves. `isOnItsWay` tells whether it's being sent just
 * now:
 *
 *     keepEntered(() => text.value, () => vm.isProcessing)
 */
export function keepEntered(read: () => unknown, isOnItsWay = () => false): Entered {
  const window = hasInjectionContext() ? inject(windowKey, undefined) : undefined
  const holder: Holder = { visit: visits.value[0]!, window, read, isOnItsWay }
  holders.add(holder)
  onScopeDispose(() => holders.delete(holder), true)
  return {
    markSaved: () => void (holder.saved = toComparable(read())),
    isUnsaved: () => isEntered(holder),
  }
}

const toComparable = (value: unknown) => JSON.stringify([value])

/** All texts in a value, however deep. */
function getTexts(value: unknown): string[] {
  const texts: string[] = []
  JSON.stringify([value], (_name, part) => {
    if (part && typeof part === 'string') texts.push(part)
    return part
  })
  return texts
}

const isEntered = ({ read, saved }: Holder) =>
  saved === undefined ? getTexts(read()).length > 0 : toComparable(read()) !== saved

/** So many characters are dropped without a question: about a line. */
const MOST_LOST = 40

const isAddress = (text: string) => /^\w+:\S*$/.test(text)

function needsQuestion({ read, isOnItsWay, saved = '' }: Holder): boolean {
  const written = getTexts(read()).filter(text => !saved.includes(JSON.stringify(text)) && !isAddress(text))
  return !isOnItsWay() && written.join('').length > MOST_LOST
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

export const hasEntered = (window: object): boolean =>
  [...holders].some(holder => holder.window === window && isEntered(holder))

/** Lets go of what the open screen holds as soon as it's left, without a question. */
export const dropEntered = (): void => void (agreedToDrop = visits.value)

/** Notes whether the screen that is being left must stay, for what was entered there. */
export function noteInterrupted(screen: string, isBack: boolean): void {
  const isDropped = isBack || agreedToDrop === visits.value
  const isKept = (holder: Holder) => isEntered(holder) && (!isDropped || holder.isOnItsWay())
  if (getHolders().some(isKept)) interrupted.set(screen, visits.value[0]!)
  else interrupted.delete(screen)
}

/** The visits whose screens stay for what was entered there. */
export const getInterrupted = (): number[] =>
  [...interrupted.values()].filter(visit => getHolders(visit).some(isEntered))

/** The visit that goes on when the member opens this screen again. */
export const findInterrupted = (screen: string): number | undefined =>
  getInterrupted().find(visit => visit === interrupted.get(screen))

/** For the first of several screens that lead to one thing: the address below its own where the member has begun. */
export const findBegun = (address: string): string | undefined =>
  [...interrupted.keys()].find(screen => screen.startsWith(`${address}/`) && findInterrupted(screen))

export const forgetInterrupted = (): void => interrupted.clear()
