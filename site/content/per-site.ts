import type { Site } from '../site.ts'

const keep =
  (owner: (site: Site) => Site) =>
  <T>(make: (site: Site) => T): ((site: Site) => T) => {
    const kept = new WeakMap<Site, T>()
    return site => {
      const key = owner(site)
      if (!kept.has(key)) kept.set(key, make(key))
      return kept.get(key)!
    }
  }

/**
 * Content that all members see: made once for each site, so that what one changes is there for everybody.
 *
 *     export const goalsOf = perSite(site => makeGoals(site.newId))
 */
export const perSite = keep(site => site.root)

/** Content that each member has for themselves, such as a journal. */
export const perMember = keep(site => site)

/** What the sample member has from the start. Everybody else begins without. */
export const atFirst = <T>(site: Site, rows: T[]): T[] => (site === site.root ? rows : [])

/** What members make gets ids from here on. */
export const FIRST_ID = 10_000
export const isNew = (id: unknown): boolean => Number(id) > FIRST_ID
