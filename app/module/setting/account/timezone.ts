import type { Option } from '@/global/base/form/form-settings'
import { timeZones } from '@/module/user/timezone'
import { isUnchosen } from '../choices'
import { settingForm } from '../setting-form'

const options = timeZones.map(({ key, val }): Option => [key, val])

export default settingForm(({ timezone }) => ({
  title: 'Timezone',
  text: 'Select the city closest to you that shares your same timezone',
  data: { sTimezone: timezone },
  fields: [{ name: 'sTimezone', label: 'Timezone', kind: 'list', bare: true, options, check: isUnchosen }],
  api: 'setting/general_timezone',
  sending: { toast: 'Your timezone has been updated' },
}))
