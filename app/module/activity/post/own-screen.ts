import { sessionEnds } from '@/global/session/session'
import type { Post } from '../model/post'

/** What a member can change about a post. */
const changeable: (keyof Post)[] = [
  'bIsLiked',
  'iTotalLike',
  'bIsDisliked',
  'iTotalDislike',
  'iTotalComment',
  'comments',
  'bIsSaved',
  'bEnabledComment',
  'bEnabledNotification',
  'bEnabledLock',
]

/** What became of posts on their own screens, for the lists that one comes back to. */
const seen = new Map<string, object>()
const gone = new Set<string>()
sessionEnds.add(() => {
  seen.clear()
  gone.clear()
})

export function noteSeen(post: Post): void {
  const known = changeable.filter(field => field in post)
  seen.set(post.cacheKey(), Object.fromEntries(known.map(field => [field, post[field]])))
}
export const noteGone = (post: Post): void => void gone.add(post.cacheKey())
/** What was hidden may come back. */
export const forgetGone = (): void => gone.clear()

export const isGone = (post: Post): boolean => gone.has(post.cacheKey())
export function takeSeen(post: Post): object | undefined {
  const fields = seen.get(post.cacheKey())
  // From here on the list follows the site.
  seen.delete(post.cacheKey())
  return fields
}
