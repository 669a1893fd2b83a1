import { openModal } from '@/global/dialog/overlay'
import type { English } from '@/global/language/language'
import type { FormSettings } from './form-settings'

/** Opens a small form in a popup over the screen. */
export const openForm = (settings: FormSettings, cancelLabel?: English): Promise<void> =>
  openModal(() => import('@/global/ui/form/form-popup.vue'), { settings, cancel: cancelLabel }, 'popup')
