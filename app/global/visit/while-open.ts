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
import { device, getReactiveNow } from '@/global/device/state'
import { createEvent } from '@/global/events'

/*
 * Going back leads to the screens that the member came from, as they left them.
 *
 * A screen to which the member can go back is kept alive while another one is open. When it opens again, it has the same
 * rows, and is scrolled to the same place. It's destroyed only when no way back leads to it any more. So what a screen
 * starts must end at the right time:
 * - A timer or a sound stops when the screen closes, and starts again when the member comes back: `whileScreenOpen`.
 * - Everything else ends when the screen is destroyed: `onDestroyed`.
 *
 * `whileScreenOpen` and `onDestroyed` can be called in a component or in the constructor of a controller. After a tap,
 * they can be called anywhere, and then follow the screen that is open.
 */

/**
 * A visit begins whenever a new screen opens, and has a number. These are the visits whose screens still exist: first the
 * open screen, then those to which the member can go back.
 */
export const visits = shallowRef([0])
export const getOpenVisit = (): number => visits.value[0]!

/** Emitted just before another screen takes the place of the open one. */
export const screenCloses = createEvent()

/** False during the setup of a component, a controller or a session. Only these have an effect scope. */
const isAfterSetup = () => !getCurrentScope()

export function onDestroyed(end: () => void): void {
  if (isAfterSetup()) watchOpenVisit((_isOpen, isGone) => isGone && end())
  else onScopeDispose(end)
}

/** Calls `onChange` whenever the screen that is open now closes, opens again or is destroyed. */
function watchOpenVisit(onChange: (isOpen: boolean, isGone: boolean) => void): void {
  const visit = getOpenVisit()
  const reportVisit = (existingVisits: number[]) => {
    const isGone = !existingVisits.includes(visit)
    if (isGone) stop()
    onChange(getOpenVisit() === visit, isGone)
  }
  const stop = watch(visits, reportVisit, { flush: 'sync' })
}

/**
 * Returns the component that is being set up, if the caller belongs to it. Code for the whole session may run during the
 * same setup, but has an effect scope of its own, because it must not stop with the component.
 */
function findCurrentComponent(): ComponentInternalInstance | null {
  const component = getCurrentInstance()
  return (component as { scope?: EffectScope } | null)?.scope === getCurrentScope() ? component : null
}

/**
 * Whether the component is on a screen or a tab that the member has left. That's possible even during its setup, for example
 * if it's drawn only after a response, and the member has left before that.
 */
export const isOnClosedScreen = (component = findCurrentComponent()): boolean =>
  !!component && (component.isDeactivated || isOnClosedScreen(component.parent))

/**
 * Calls `start` at once if the screen is open, and each time that the member comes back to it. `start` returns a function,
 * which is called when the screen closes.
 *
 *     whileScreenOpen(() => {
 *       void video.play()
 *       return () => video.pause()
 *     })
 */
export function whileScreenOpen(start: () => () => void): void {
  let stop: (() => void) | undefined
  const startOrStop = (isOpen: boolean) => {
    if (isOpen) return void (stop ??= start())
    stop?.()
    stop = undefined
  }
  startOrStop(!isOnClosedScreen())
  // After a tap, there is no component whose hooks could be used.
  if (isAfterSetup()) return watchOpenVisit(startOrStop)
  onScopeDispose(() => startOrStop(false))
  // Code for the whole session goes on while the screen is closed.
  if (!findCurrentComponent()) return
  onActivated(() => startOrStop(true))
  onDeactivated(() => startOrStop(false))
}

/** Calls `run` each time that the member comes back to the screen. */
export function onReturnToScreen(run: () => unknown): void {
  // A component that is created while the screen is closed starts only when the member comes back.
  let isReturn = isOnClosedScreen()
  whileScreenOpen(() => {
    // Vue calls the hooks of a screen in reverse order, so other parts of it may still be closed. `run` waits for them.
    if (isReturn) queueMicrotask(run)
    isReturn = true
    return () => {}
  })
}

/**
 * Like `onReturnToScreen`, but also runs when the member comes back from another app, because the screen may be hours old
 * by then, and when the network is back or has changed. `wasOffline` is true only if the network is back.
 */
export function onAnyReturn(run: (wasOffline: boolean) => unknown): void {
  onReturnToScreen(() => run(false))
  const states = [() => device.isInBackground, () => device.isOnline, () => device.network] as const
  whileScreenOpen(() =>
    watch(states, ([isInBackground, isOnline], [wasInBackground, wasOnline]) => {
      if (isInBackground) return
      // Whoever comes back offline learns from the failed reload that the screen is old.
      if (isOnline || wasInBackground) run(isOnline && !wasOnline)
    }),
  )
  // On a tablet that stays on, a new day begins while the screen is open. Then the site sends other tasks for "This Week".
  whileScreenOpen(() =>
    watch(
      () => getReactiveNow().toDateString(),
      () => device.isInBackground || run(true),
    ),
  )
}
