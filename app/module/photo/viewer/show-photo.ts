import { openModal } from '@/global/dialog/overlay'
import type { PhotoLink } from '../photo'

/** Opens a photo over the screen, among its neighbours. */
export const showPhoto = (link: PhotoLink): Promise<void> =>
  openModal(() => import('./photo-modal.vue'), { link }, 'clear')

/** The same for a picture that stands alone, such as one in a conversation: it can be enlarged, and that's all. */
export const showPicture = (src: string): Promise<void> =>
  openModal(() => import('./picture-modal.vue'), { src }, 'clear')
