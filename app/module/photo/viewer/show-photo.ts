import { openModal } from '@/global/dialog/overlay'
import type { PhotoLink } from '../photo'

// Both windows are "clear", so that the screen below shows through while the member drags the photo away.

/** Opens a photo in the viewer, where one can swipe to its neighbours. */
export const openPhotoViewer = (link: PhotoLink): Promise<void> =>
  openModal(() => import('./photo-modal.vue'), { link }, 'clear')

/** Opens a picture that has no neighbours, such as one in a conversation. It can only be enlarged. */
export const enlargePicture = (src: string): Promise<void> =>
  openModal(() => import('./picture-modal.vue'), { src }, 'clear')
