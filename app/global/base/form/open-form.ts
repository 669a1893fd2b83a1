import { openModal } from '@/global/dialog/overlay'
import type { English } from '@/global/language/language'
import type { FormSettings } from './form-settings'

/** Opens a form of a few fields in a card over the screen. */
export const openForm = (settings: FormSettings, cancel?: English): Promise<void> =>
  openModal(() => import('@/global/ui/form/form-popup.vue'), { settings, cancel }, 'popup')
