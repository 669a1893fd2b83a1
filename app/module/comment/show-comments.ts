import type { Model } from '@/global/base/Model'
import { openModal } from '@/global/dialog/overlay'

/** The comments of an item over its screen. */
export async function showComments(item: Model): Promise<void> {
  const { default: CommentPopup } = await import('./comment-popup.vue')
  await openModal(CommentPopup, { item })
}
