import type { Site } from '../site.ts'

const cachePer =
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
 * Wraps a function that creates content which all members share, such as goals. The function is called only once for each
 * site, so everybody sees what one member changes.
 *
 *     export const goalsOf = perSite(makeSampleGoals)
 */
export const perSite = cachePer(site => site.root)

/** Like `perSite`, but for content that belongs to a single member, such as a journal. It's created once for each member. */
export const perMember = cachePer(site => site)

/** Returns these rows for the sample member, and none for others, who start without any content. */
export const forSampleMember = <T>(site: Site, rows: T[]): T[] => (site === site.root ? rows : [])

/** Items that members create get higher ids than this one, and the sample content has lower ones. */
export const FIRST_ID = 10_000
export const isNew = (id: unknown): boolean => Number(id) > FIRST_ID
