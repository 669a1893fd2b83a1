import { getCurrentInstance, getCurrentScope, onActivated, watch } from 'vue'
import { isInBackgroundOrOffline } from '@/global/device/pace'
import { isOnClosedScreen } from './while-open'

/**
 * For components that load something, such as a picture. If that fails, pass a callback that tries again to the returned
 * function. It runs once the member comes back to the screen, the tab or the app, or once the network is back.
 */
export function useRetryOnReturn(): (retry: () => void) => void {
  const scope = getCurrentScope()!
  const component = getCurrentInstance()
  let retries: (() => void)[] | undefined
  const retryAll = () => {
    if (!isInBackgroundOrOffline() && !isOnClosedScreen(component)) for (const retry of retries!.splice(0)) retry()
  }
  // Set up only after the first failure: a screen can have thousands of pictures, and most of them load.
  const watchForReturn = () => {
    retries = []
    watch(isInBackgroundOrOffline, retryAll)
    onActivated(retryAll, component)
  }
  return retry => {
    if (!retries) scope.run(watchForReturn)
    retries!.push(retry)
  }
}
