import { getCurrentScope, type Ref, watch } from 'vue'
import { isAway } from '@/global/device/pace'
import { visits } from './while-open'

/**
 * For what got lost on a bad line. Called in a component, this answers a function that runs something once the member
 * comes back to its screen, or the network to them.
 */
export function useNextLook(place: Readonly<Ref<Element | null>>): (run: () => void) => void {
  const scope = getCurrentScope()!
  const wait = (run: () => void) => {
    const look = () => {
      // Its screen may have drawn it only after the member had left: so what is open now doesn't tell where it belongs.
      if (isAway() || !place.value?.isConnected) return
      stop()
      run()
    }
    const stop = watch([isAway, visits], look, { flush: 'post' })
  }
  return run => scope.run(() => wait(run))
}
