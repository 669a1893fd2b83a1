import { openModal } from '@/global/dialog/overlay'
import type { Id } from '@/global/base/item/values'

/** Opens the list of people whom a member follows, or who follow them, over the screen. */
export const openPeople = (kind: 'following' | 'followers', iUserId: Id): Promise<void> =>
  openModal(() => import('./people-window.vue'), { kind, iUserId })
