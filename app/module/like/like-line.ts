import type { Model } from '@/global/base/item/model'
import { isSet } from '@/global/request/values'
import { t } from '@/global/language/language'
import { openModal } from '@/global/dialog/overlay'
import { $viewer } from '@/global/session/viewer'
import { plainText } from '@/global/text/markup'
import { Source } from '@/module/activity/source'
import { User } from '@/module/user/user'

export type Reaction = 'like' | 'dislike'

/** The list of those who liked or disliked an item, over its screen. */
export const openReactionList = (item: Model, reaction: Reaction = 'like'): Promise<void> =>
  openModal(() => import('./people-popup.vue'), { item, reaction })

/** What the line under an item says of one reaction: someone by name, and how many others. */
export interface LikeLine {
  reaction: Reaction
  /** Undefined where names are hidden. */
  name?: string
  url?: string
  others: number
}

/** Names the member where they took part, else the first of the others that the site names. */
export function readLikes(item: Model, reaction: Reaction): LikeLine | undefined {
  const isLike = reaction === 'like'
  const total = isLike ? item.getTotalLike() : item.getTotalDislike()
  if (total <= 0 || (!isLike && !isSet(item.bCanDislike))) return
  if (!isLike && !isSet(item.bShowDislikeUsers)) return { reaction, others: total }

  const viewer = User.from($viewer.get())
  const isMine = isLike ? item.isLiked() : item.isDisliked()
  // The site's list may still hold the member after a like was taken back.
  const people = (isLike ? item.getLikedList() : item.getDislikedList()).map(row => Source.from(row))
  const first = isMine ? viewer : people.find(person => person.cacheKey() !== viewer.cacheKey())
  const name = isMine ? t('You') : plainText(first?.getTitle())
  return { reaction, name, url: first?.getUrl(), others: name ? total - 1 : total }
}
