import { sessionEnds } from '@/global/session/session'
import type { Post } from '../model/post'

/** What the member deleted or hid where there was no list to take it off: those that are left open still have it. */
const gone = new Set<string>()
sessionEnds.add(() => gone.clear())

export const noteGone = (post: Post): void => void gone.add(post.cacheKey())
export const isGone = (post: Post): boolean => gone.has(post.cacheKey())
