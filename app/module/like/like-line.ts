import type { Model } from '@/global/base/item/model'
import { isSet } from '@/global/request/values'
import { t } from '@/global/language/language'
import { openModal } from '@/global/dialog/overlay'
import { $viewer } from '@/global/session/viewer'
import { plainText } from '@/global/text/markup'
import { Source } from '@/module/activity/source'
import { User } from '@/module/user/user'

export type Reaction = 'like' | 'dislike'

/** Opens the list of the people who liked or disliked an item. */
export const openReactionList = (item: Model, reaction: Reaction = 'like'): Promise<void> =>
  openModal(() => import('./people-popup.vue'), { item, reaction })

/** The content of the line under an item that says who liked or disliked it: one name, and the number of others. */
export interface LikeLine {
  reaction: Reaction
  /** Undefined if names are hidden. Empty if the site names nobody. */
  name?: string
  url?: string
  others: number
}

/**
 * Returns the line for likes or dislikes. It names the signed-in member if they are among these people, and otherwise the
 * first person in the site's list. Undefined if there are none, or if the site has no dislikes.
 */
export function getLikeLine(item: Model, reaction: Reaction): LikeLine | undefined {
  const isLike = reaction === 'like'
  const total = isLike ? item.getTotalLike() : item.getTotalDislike()
  const isOffered = isLike || isSet(item.bCanDislike)
  if (total <= 0 || !isOffered) return
  const showsNames = isLike || isSet(item.bShowDislikeUsers)
  if (!showsNames) return { reaction, others: total }

  const viewer = User.from($viewer.get())
  const isMine = isLike ? item.isLiked() : item.isDisliked()
  if (isMine) return { reaction, name: t('You'), url: viewer.getUrl(), others: total - 1 }

  const people = (isLike ? item.getLikedList() : item.getDislikedList()).map(row => Source.from(row))
  // After the member has taken back their like, the site's list may still contain them.
  const first = people.find(person => person.cacheKey() !== viewer.cacheKey())
  const name = plainText(first?.getTitle())
  return { reaction, name, url: first?.getUrl(), others: name ? total - 1 : total }
}
