import { hasInjectionContext, inject } from 'vue'
import { matchedRouteKey } from 'vue-router'
import { sessionEnds } from '@/global/session/session'
import { $history, router, step } from './router'

/** By name: where a screen stood, its rows, what was searched for. */
export type Kept = Map<string, any>

const screens = new Map<string, Kept>()

// Whoever opens a screen afresh finds it fresh. Where no way back leads, nothing is kept.
router.afterEach((to, _from, failure) => {
  if (failure) return
  if (step.value !== 'back') screens.delete(to.path)
  for (const path of [...screens.keys()]) if (!$history.leadsTo(path)) screens.delete(path)
})
sessionEnds.add(() => screens.clear())

/**
 * What the open screen has left for the way back to it, to be read when it's built and written when it closes:
 *
 *     const kept = useKept()
 *     const filter = ref(kept?.get('filter') ?? 'all')
 *     onScopeDispose(() => kept?.set('filter', filter.value))
 *
 * There is nothing for what lies over a screen, nor for a screen that no way back leads to.
 */
export function useKept(): Kept | undefined {
  if (!hasInjectionContext() || !inject(matchedRouteKey, undefined)) return
  const { path } = router.currentRoute.value
  if (!$history.leadsTo(path)) return
  const kept: Kept = screens.get(path) ?? new Map()
  screens.set(path, kept)
  return kept
}
