import { getCurrentInstance, getCurrentScope, onActivated, onDeactivated, onScopeDispose, shallowRef, watch } from 'vue'
import { createEvent } from '@/global/events'

/*
 * The way back is the way one came: a screen to which it leads stays as it is while another one is open. `whileOpen` is for
 * what must not go on meanwhile, such as timers and sound; `onGone` for what ends with the screen for good. What is made
 * inside a tap belongs to the screen that was open then.
 */

/**
 * Each visit of a screen has a number. These stay: the open one first, then those that a way back leads to, and those in which
 * something was entered (`entered.ts`).
 */
export const visits = shallowRef([0])

/** Another screen is about to take the place of the open one. */
export const screenCloses = createEvent()

export function onGone(close: () => void): void {
  if (getCurrentScope()) return onScopeDispose(close)
  followVisit((_isOpen, isGone) => isGone && close())
}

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
 * Runs at once and each time that one comes back. What it answers runs when the screen is left.
 *
 *     whileOpen(() => {
 *       const timer = setInterval(this.update, 3000)
 *       return () => clearInterval(timer)
 *     })
 */
export function whileOpen(open: () => () => void): void {
  let leave: (() => void) | undefined = open()
  const reopen = () => void (leave ??= open())
  const close = () => {
    leave?.()
    leave = undefined
  }
  if (!getCurrentScope()) return followVisit(isOpen => (isOpen ? reopen() : close()))
  onScopeDispose(close)
  if (!getCurrentInstance()) return
  onActivated(reopen)
  onDeactivated(close)
}

/** Runs each time that one comes back to the screen. */
export function onReturn(run: () => unknown): void {
  let isReturn = false
  whileOpen(() => {
    if (isReturn) run()
    isReturn = true
    return () => {}
  })
}
