import type { Site } from '../site.ts'
import { threadsOf } from './comments.ts'
import { reactionsOf } from './likes.ts'
import { toPerson } from './members.ts'

/** What the site tells of an item's likes and comments. */
export function countReactions(site: Site, iItemId: number, sItemType: string) {
  const reference = { iItemId, sItemType }
  const likes = reactionsOf(site)(reference, 'like')
  return {
    bCanLike: true,
    bCanComment: true,
    bIsLiked: likes.has(1),
    iTotalLike: likes.size,
    aUserLike: [...likes].map(id => toPerson(site.member(id)!)),
    iTotalComment: threadsOf(site).find(reference).length,
  }
}
