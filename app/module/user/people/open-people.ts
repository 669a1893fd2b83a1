import { openModal } from '@/global/dialog/overlay'
import type { Id } from '@/global/base/item/values'

/** Whom a member follows, or who follows them, over the screen. An article opens them for its author. */
export const openPeople = (kind: 'following' | 'followers', iUserId: Id): Promise<void> =>
  openModal(() => import('./people-window.vue'), { kind, iUserId })
