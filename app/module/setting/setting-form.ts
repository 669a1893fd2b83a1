import type { FormSettings } from '@/global/base/form/form-settings'
import { $viewer } from '@/global/session/viewer'
import { formScreen } from '@/global/ui/form/form-screen'

/**
 * Creates a form for the settings that the member's record has under `setting`. Saving updates the record. If a setting was
 * changed on another device after the sign-in here, the form still shows the old value.
 */
export const settingForm = <const N extends string>(
  getSettings: (setting: Record<string, any>, props: any) => FormSettings<N>,
) =>
  formScreen<N>(props => {
    const settings = getSettings($viewer.get('setting') ?? {}, props)
    return { backArrow: true, isRemembered: true, whenDone: ({ result }) => $viewer.update(result), ...settings }
  })
