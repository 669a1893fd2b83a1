import { isNew, perSite } from './per-site.ts'

export type Reaction = 'like' | 'dislike'

/** The ids of the members who like or dislike an item. */
export const reactionsOf = perSite(site => {
  const reactions = new Map<string, Set<number>>()
  return ({ iItemId, sItemType }: Record<string, unknown>, reaction: Reaction): Set<number> => {
    const key = [reaction, sItemType, iItemId].join()
    if (!reactions.has(key)) {
      const count = reaction === 'like' ? (Number(iItemId) * 7) % site.members.length || 0 : 1
      const members = isNew(iItemId) ? [] : site.members.slice(1, 1 + count)
      reactions.set(key, new Set(members.map(member => member.iUserId)))
    }
    return reactions.get(key)!
  }
})
