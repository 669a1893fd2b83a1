import { isUnchosen } from '../choices'
import { settingForm } from '../setting-form'
import { locales } from './locales'

export default settingForm(({ sLocale, locale }) => ({
  title: 'Locale',
  text: 'Dates, times, and other settings will be displayed using this locale setting',
  // `locale` isn't changed here, and is sent back as it was.
  data: { sLocale, locale },
  fields: [
    { name: 'sLocale', label: 'Locale', kind: 'list', labelInside: true, options: locales, validate: isUnchosen },
  ],
  api: 'setting/general_locale',
  sendOptions: { toast: 'Your locale has been updated' },
}))
