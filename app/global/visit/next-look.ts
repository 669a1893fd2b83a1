import { getCurrentInstance, getCurrentScope, onActivated, watch } from 'vue'
import { isAway } from '@/global/device/pace'
import { isLeft } from './while-open'

/**
 * For what got lost on a bad line. Called in a component, this answers a function that runs something once the member
 * comes back to its screen or its tab, or the network to them.
 */
export function useNextLook(): (run: () => void) => void {
  const scope = getCurrentScope()!
  const part = getCurrentInstance()
  let lost: (() => void)[] | undefined
  const look = () => {
    if (!isAway() && !isLeft(part)) for (const run of lost!.splice(0)) run()
  }
  // Not before something is lost: there may be thousands of pictures.
  const follow = () => {
    watch(isAway, look)
    onActivated(look, part)
    return []
  }
  return run => void scope.run(() => (lost ??= follow()).push(run))
}
