import {
  type ComponentInternalInstance,
  type EffectScope,
  getCurrentInstance,
  getCurrentScope,
  onActivated,
  onDeactivated,
  onScopeDispose,
  shallowRef,
  watch,
} from 'vue'
import { device } from '@/global/device/state'
import { createEvent } from '@/global/events'

/*
 * The way back is the way the member came.
 *
 * A screen to which going back leads isn't built anew. While another one is open, it waits as it is: with the same
 * rows, scrolled to the same place. So a screen that has closed may open again, until no way back leads to it any more
 * and it's gone. What a screen starts must therefore end at the right time:
 * - A timer or a sound stops when the screen closes, and starts again when the member comes back: `whileOpen`.
 * - Everything else ends when the screen is gone: `onGone`.
 *
 * Both can be called in a component, in the constructor of a controller, or after a tap, on behalf of the open screen.
 */

/**
 * Each time that a screen is opened anew begins a visit, which has a number. Here are those whose screens are kept: the
 * open one, then those that a way back leads to.
 */
export const visits = shallowRef([0])

/** Another screen is about to take the place of the open one. */
export const screenCloses = createEvent()

/** A window over the open screen is gone, in which the member has changed something. */
export const windowClosed = createEvent()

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

/** The component that is being set up. What belongs to the session may be made meanwhile, but isn't a part of it. */
function findPart(): ComponentInternalInstance | null {
  const component = getCurrentInstance()
  return (component as { scope?: EffectScope } | null)?.scope === getCurrentScope() ? component : null
}

/**
 * What shows only once the site has answered may be set up on a screen or a tab that the member has left by then. It opens
 * when they come back.
 */
export const isOnClosedScreen = (part = findPart()): boolean =>
  !!part && (part.isDeactivated || isOnClosedScreen(part.parent))

/**
 * Runs at once if the screen is open, and each time that the member comes back to it. The function that it answers runs
 * when the screen closes.
 *
 *     whileOpen(() => {
 *       void video.play()
 *       return () => video.pause()
 *     })
 */
export function whileOpen(start: () => () => void): void {
  let stop = isOnClosedScreen() ? undefined : start()
  const open = () => void (stop ??= start())
  const close = () => {
    stop?.()
    stop = undefined
  }
  if (!getCurrentScope()) return followVisit(isOpen => (isOpen ? open() : close()))
  onScopeDispose(close)
  if (!findPart()) return
  onActivated(open)
  onDeactivated(close)
}

/** Runs each time that the member comes back to the screen. */
export function onReturn(run: () => unknown): void {
  let isReturn = isOnClosedScreen()
  whileOpen(() => {
    // Vue opens what lies in a kept screen in the reverse order: only then is all of it open.
    if (isReturn) queueMicrotask(run)
    isReturn = true
    return () => {}
  })
}

/**
 * The same, also when they come back from another app: what is on the screen may be hours old by then. After a time
 * without network it `isOld` in any case: what was asked for meanwhile has failed.
 */
export function onReturnOrResume(run: (isOld: boolean) => unknown): void {
  onReturn(() => run(false))
  whileOpen(() =>
    watch([() => device.isInBackground, () => device.isOnline], ([isInBackground, isOnline], [, wasOnline]) => {
      if (!isInBackground && isOnline) run(!wasOnline)
    }),
  )
}
