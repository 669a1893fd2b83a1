import { hasInjectionContext, inject, type InjectionKey, onScopeDispose } from 'vue'
import { $modal } from '@/global/dialog/modal'
import { t } from '@/global/language/language'
import { visits } from './while-open'

/*
 * What the member has entered stays until the site has it. A link, the menu or a notification only interrupts: the screen
 * stays as it is, with every word and choice, and whoever opens its address again goes on there. Only "Cancel" and going
 * back drop it, and a longer text not without a question. What is on its way stays until the site has taken it.
 */

interface Holder {
  visit: number
  /** What lies over the screen, where it's entered there. */
  window?: object
  read: () => unknown
  outlasts: () => boolean
  /** What it held before anything was entered. */
  begun?: string
}

export interface Entered {
  /** From here on, only what differs counts: for what doesn't begin empty, and once the site has taken it. */
  rest: () => void
  isUnsaved: () => boolean
}

export const windowKey: InjectionKey<object> = Symbol()

const holders = new Set<Holder>()
/** The visits that were interrupted, by their screens. */
const interrupted = new Map<string, number>()
/** The visits at the time when the member agreed to drop what the open one holds. */
let agreed: number[] | undefined

/**
 * Has something stay that is entered on the screen. Forms do so by themselves; a box says what is in it, and whether that
 * outlasts the way back, because it's on its way to the site:
 *
 *     stayWith(() => text.value, () => vm.isProcessing)
 */
export function stayWith(read: () => unknown, outlasts = () => false): Entered {
  const window = hasInjectionContext() ? inject(windowKey, undefined) : undefined
  const holder: Holder = { visit: visits.value[0]!, window, read, outlasts }
  holders.add(holder)
  onScopeDispose(() => holders.delete(holder), true)
  return {
    rest: () => void (holder.begun = write(read())),
    isUnsaved: () => isEntered(holder),
  }
}

const write = (value: unknown) => JSON.stringify([value])

function getTexts(value: unknown): string[] {
  const texts: string[] = []
  JSON.stringify([value], (_name, part) => {
    if (part && typeof part === 'string') texts.push(part)
    return part
  })
  return texts
}

const isEntered = ({ read, begun }: Holder) =>
  begun === undefined ? getTexts(read()).length > 0 : write(read()) !== begun

/** About as much as fills a line. The address of a file or of a page isn't a text. */
const isLong = ({ read, outlasts, begun = '' }: Holder) => {
  const isNew = (text: string) => !begun.includes(JSON.stringify(text)) && !/^\w+:\S*$/.test(text)
  return !outlasts() && getTexts(read()).filter(isNew).join('').length > 40
}

const getHolders = (visit = visits.value[0]) => [...holders].filter(holder => holder.visit === visit)

/** Before a way back leads off the open screen, or closes what lies over it. */
export async function mayDrop(window?: object): Promise<boolean> {
  const dropped = getHolders().filter(holder => !window || holder.window === window)
  if (agreed === visits.value || !dropped.some(isLong)) return true
  const isAgreed = await $modal.ask(t('Leave without saving? What you have entered will be lost.'))
  if (isAgreed && !window) dropEntered()
  return isAgreed
}

export const hasEntered = (window: object): boolean =>
  [...holders].some(holder => holder.window === window && isEntered(holder))

/** For a screen whose subject is gone. */
export const dropEntered = (): void => void (agreed = visits.value)

/** Answers the visit that goes on on the next screen, if there is one. */
export function changeScreen(last: string, next: string, isBack: boolean): number | undefined {
  const isDropped = isBack || agreed === visits.value
  if (getHolders().some(holder => isEntered(holder) && (!isDropped || holder.outlasts())))
    interrupted.set(last, visits.value[0]!)
  else interrupted.delete(last)
  return getInterrupted().find(visit => visit === interrupted.get(next))
}

export const getInterrupted = (): number[] =>
  [...interrupted.values()].filter(visit => getHolders(visit).some(isEntered))

/** For another session. */
export const dropAll = (): void => interrupted.clear()
