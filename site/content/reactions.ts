import type { Site } from '../site.ts'
import { threadsOf } from './comments.ts'
import { reactionsOf } from './likes.ts'
import { toPerson } from './members.ts'

/** The types of items that members can also dislike. */
const DISLIKED = ['video', 'blog', 'album_photo']

/** Returns the fields about likes, dislikes and comments, which most items have in responses. */
export function serializeReactions(site: Site, iItemId: number, sItemType: string) {
  const reference = { iItemId, sItemType }
  const find = reactionsOf(site)
  const likes = find(reference, 'like')
  const dislikes = find(reference, 'dislike')
  return {
    bCanLike: true,
    bCanComment: true,
    bIsLiked: likes.has(site.me.iUserId),
    iTotalLike: likes.size,
    aUserLike: [...likes].map(id => toPerson(site.member(id)!)),
    bCanDislike: DISLIKED.includes(sItemType),
    bShowDislikeUsers: sItemType !== 'blog',
    bIsDisliked: dislikes.has(site.me.iUserId),
    iTotalDislike: dislikes.size,
    aUserDislike: [...dislikes].map(id => toPerson(site.member(id)!)),
    iTotalComment: threadsOf(site).find(reference).length,
  }
}
