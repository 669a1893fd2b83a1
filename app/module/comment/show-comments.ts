import type { Model } from '@/global/base/item/model'
import { openModal } from '@/global/dialog/overlay'

/** Opens the comments of an item in a window over its screen. */
export const showComments = (item: Model): Promise<void> => openModal(() => import('./comment-popup.vue'), { item })
