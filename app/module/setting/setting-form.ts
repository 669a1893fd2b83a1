import type { FormSettings } from '@/global/base/form/form-settings'
import { $viewer } from '@/global/session/viewer'
import { formScreen } from '@/global/ui/form/form-screen'

/**
 * A form for what the member's record says under `setting`. The record takes over what the site has made of it. It knows
 * nothing of what was changed elsewhere since the sign-in.
 */
export const settingForm = <const N extends string>(
  getSettings: (setting: Record<string, any>, props: any) => FormSettings<N>,
) =>
  formScreen<N>(props => {
    const settings = getSettings($viewer.get('setting') ?? {}, props)
    return { backArrow: true, isRemembered: true, whenDone: ({ result }) => $viewer.update(result), ...settings }
  })
