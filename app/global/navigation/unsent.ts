import { hasInjectionContext, inject } from 'vue'
import { matchedRouteKey } from 'vue-router'
import { headers } from '@/global/request/http2'
import { $globalData } from '@/global/session/global-data'
import { router } from './router'

/** Screens differ by their addresses; what lies over one has none. */
const getPlace = () =>
  hasInjectionContext() && inject(matchedRouteKey, undefined) ? router.currentRoute.value.fullPath : ''

/**
 * What was typed on a screen that had closed by the time the site refused it. The next visit finds it there:
 *
 *     const unsent = useUnsent<string>()
 *     this.text = unsent.typed ?? ''
 *     if (!isTaken && this.closed) unsent.keep(this.text)
 */
export function useUnsent<T>(place = getPlace()) {
  const key = `unsent ${place}`
  const { token } = headers
  const typed = $globalData.get<T>(key)
  if (typed !== undefined) $globalData.set(key, undefined)
  return {
    typed,
    keep(value: T): void {
      // Not for whoever has signed in since.
      if (place && token && token === headers.token) $globalData.set(key, value)
    },
  }
}
