import { getCurrentInstance, getCurrentScope, onActivated, watch } from 'vue'
import { isInactive } from '@/global/device/pace'
import { isOnClosedScreen } from './while-open'

/**
 * For what got lost on a bad line. Called in a component, this answers a function that runs something once the member
 * comes back to its screen or its tab, or the network to them.
 */
export function useRetry(): (run: () => void) => void {
  const scope = getCurrentScope()!
  const part = getCurrentInstance()
  let lost: (() => void)[] | undefined
  const look = () => {
    if (!isInactive() && !isOnClosedScreen(part)) for (const run of lost!.splice(0)) run()
  }
  // Not before something is lost: there may be thousands of pictures.
  const follow = () => {
    watch(isInactive, look)
    onActivated(look, part)
    return []
  }
  return run => void scope.run(() => (lost ??= follow()).push(run))
}
