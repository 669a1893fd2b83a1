import type { Site } from '../site.ts'

/**
 * Content that several packages show: made once for each site, so that all of them see what one changes.
 *
 *     export const goalsOf = perSite(site => makeGoals(site.newId))
 */
export function perSite<T>(make: (site: Site) => T): (site: Site) => T {
  const kept = new WeakMap<Site, T>()
  return site => {
    if (!kept.has(site)) kept.set(site, make(site))
    return kept.get(site)!
  }
}
