import { getCurrentInstance, getCurrentScope, onActivated, onDeactivated, onScopeDispose, shallowRef, watch } from 'vue'
import { createEvent } from '@/global/events'

/*
 * The way back is the way one came. A screen to which it leads isn't built anew: while another one is open it waits as
 * it is, with its rows, its choices and the place that it was scrolled to.
 *
 * So a screen first closes, and comes back or is gone some time later. Whatever it starts belongs to one of these:
 * - `whileOpen`, if it must not go on while another screen is open, such as a timer or a sound;
 * - `onGone`, if it may go on until no way back leads to the screen any more, such as listening for deleted items.
 *
 * Both work in a component, in the constructor of a controller, and after a tap: then they are about the open screen.
 */

/**
 * Each time that a screen is opened anew begins a visit, which has a number. Here are those whose screens are kept: the
 * open one, then those that a way back leads to, and those in which something was entered (`entered.ts`).
 */
export const visits = shallowRef([0])

/** Another screen is about to take the place of the open one. */
export const screenCloses = createEvent()

export function onGone(end: () => void): void {
  if (getCurrentScope()) return onScopeDispose(end)
  followVisit((_isOpen, isGone) => isGone && end())
}

/** Tells what becomes of the screen that is open now. */
function followVisit(tell: (isOpen: boolean, isGone: boolean) => void): void {
  const [visit] = visits.value
  const follow = (kept: number[]) => {
    const isGone = !kept.includes(visit!)
    if (isGone) stop()
    tell(kept[0] === visit, isGone)
  }
  const stop = watch(visits, follow, { flush: 'sync' })
}

/**
 * Runs at once, and again each time that the member comes back. The function that it answers runs when the screen
 * closes.
 *
 *     whileOpen(() => {
 *       const timer = setInterval(this.update, 3000)
 *       return () => clearInterval(timer)
 *     })
 */
export function whileOpen(start: () => () => void): void {
  let stop: (() => void) | undefined = start()
  const open = () => void (stop ??= start())
  const close = () => {
    stop?.()
    stop = undefined
  }
  if (!getCurrentScope()) return followVisit(isOpen => (isOpen ? open() : close()))
  onScopeDispose(close)
  if (!getCurrentInstance()) return
  onActivated(open)
  onDeactivated(close)
}

/** Runs each time that the member comes back to the screen. */
export function onReturn(run: () => unknown): void {
  let isReturn = false
  whileOpen(() => {
    if (isReturn) run()
    isReturn = true
    return () => {}
  })
}
