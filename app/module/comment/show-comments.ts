import type { Model } from '@/global/base/item/model'
import { openModal } from '@/global/dialog/overlay'

/** The comments of an item over its screen. */
export const showComments = (item: Model): Promise<void> => openModal(() => import('./comment-popup.vue'), { item })
