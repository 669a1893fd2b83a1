import { getCurrentInstance, getCurrentScope, onActivated, onScopeDispose, watch } from 'vue'
import { isInBackgroundOrOffline } from '@/global/device/pace'
import { device } from '@/global/device/state'
import { retrySucceeded } from '@/global/request/auto-reload'
import { createEvent } from '@/global/events'
import { isOnClosedScreen } from './while-open'

/** Emitted when the member pulls the screen down to reload it. */
export const screenPulled = createEvent()

/**
 * For components that load something, such as a picture. After a failure, call the returned function with a callback that
 * tries again. The callback runs once the member comes back to the screen, the tab or the app, once they pull the screen
 * down to reload it, or once the network is back or has changed.
 */
export function useRetryOnReturn(): (retry: () => void) => void {
  const scope = getCurrentScope()!
  const component = getCurrentInstance()
  let retries: (() => void)[] = []
  let isWatching = false
  const retryAll = () => {
    if (isInBackgroundOrOffline() || isOnClosedScreen(component)) return
    const failed = retries
    // A retry that fails again is added to the new list, and waits for the next return.
    retries = []
    for (const retry of failed) retry()
  }
  // Set up only after the first failure: a screen can have thousands of pictures, and most of them load.
  const watchForReturn = () => {
    isWatching = true
    watch([isInBackgroundOrOffline, () => device.network], retryAll)
    // The network may be back a moment before requests get through.
    onScopeDispose(retrySucceeded.add(retryAll))
    onActivated(retryAll, component)
    onScopeDispose(screenPulled.add(retryAll))
  }
  return retry => {
    if (!isWatching) scope.run(watchForReturn)
    retries.push(retry)
  }
}
