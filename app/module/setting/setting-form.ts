import type { FormSettings } from '@/global/base/form/form-settings'
import { $http2 } from '@/global/request/http2'
import type { Reply } from '@/global/request/reply'
import { $viewer } from '@/global/session/viewer'
import { formScreen } from '@/global/ui/form/form-screen'

/**
 * Creates a form for the settings that the member's record has under `setting`. Saving updates the record. The record was
 * loaded at the sign-in, so the form doesn't show what was changed on another device since then.
 */
export const settingForm = <const N extends string>(
  getSettings: (setting: Record<string, any>, props: any) => FormSettings<N>,
) =>
  formScreen<N>(props => {
    const settings = getSettings($viewer.get('setting') ?? {}, props)
    const { api, sendOptions } = settings
    const { request = (data: object) => $http2.post(String(api), data) } = sendOptions ?? {}
    let settingsBefore: Record<string, unknown> = {}
    const sendSetting = (data: object) => {
      // Read only now, and not at the tap on "Save": until now, an earlier save may have been pending.
      settingsBefore = $viewer.get('setting') ?? {}
      return request(data)
    }
    // The response has all settings. If it comes late, it has the old value of another setting that was saved meanwhile. So
    // this updates only the settings that this request has changed.
    const onSuccess = ({ result }: Reply) => {
      const received = Object.entries(result?.setting ?? {})
      const changed = received.filter(([name, value]) => value !== settingsBefore[name])
      $viewer.update({ ...result, setting: { ...$viewer.get('setting'), ...Object.fromEntries(changed) } })
    }
    return {
      ...settings,
      backArrow: true,
      isEdit: true,
      sendOptions: { ...sendOptions, request: sendSetting },
      onSuccess,
    }
  })
