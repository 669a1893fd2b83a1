import { getCurrentScope, watch } from 'vue'
import { isAway } from '@/global/device/pace'
import { visits } from './while-open'

/**
 * For what got lost on a bad line. Called in a component, this answers a function that runs something once the member
 * comes back to its screen, or the network to them.
 */
export function useNextLook(): (run: () => void) => void {
  const scope = getCurrentScope()!
  const [visit] = visits.value
  const isSeen = () => !isAway() && visits.value[0] === visit
  const wait = (run: () => void) => {
    const stop = watch(isSeen, isSeen => {
      if (!isSeen) return
      stop()
      run()
    })
  }
  return run => scope.run(() => wait(run))
}
