import { isSameId } from '@/global/request/values'
import type { Post } from '@/module/activity/post/post'
import type { FeedTables } from '@/module/activity/feed-tables'

/**
 * Whether the headline must say on whose wall the post is. That's not needed on the author's own wall, nor if the open
 * screen (`path`) is that wall.
 */
function mustNameWall(post: Post, path: string): boolean {
  const { type, id } = post.getThing('object')
  const isOwnWall = type === post.getPosterType() && isSameId(id, post.getPosterId())
  const isOpenWall = `${path}/`.includes(`/${type}/${id}/`)
  return !!id && !isOwnWall && !isOpenWall
}

export default {
  headlines: [
    { types: ['signup'], says: ['%s has just signed up. Say hello!', 'poster'] },
    { types: ['post_self', 'status'], says: ['%s', 'poster'] },
    { types: ['profile_photo_update'], says: ['%s has added a new profile photo.', 'poster'] },
    { types: ['post'], says: ['%s → %s', 'poster', 'object'], when: mustNameWall },
  ],
} satisfies FeedTables
