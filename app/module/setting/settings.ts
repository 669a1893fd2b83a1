import { isSet } from '@/global/base/item/values'
import { type English, t } from '@/global/language/language'

interface Row {
  label: English
  /** Below "/settings". */
  path: string
  /** The current setting, as the site words it. */
  note?: unknown
}

/** The settings page. `setting` is what the member's record says. */
export const getGroups = (setting: Record<string, unknown>): { heading?: English; rows: Row[] }[] => [
  {
    heading: 'General',
    rows: [
      { label: 'Email address', path: 'general-email', note: setting.email },
      { label: 'Timezone', path: 'general-timezone', note: setting.sTimezone },
      { label: 'Locale', path: 'general-locale', note: setting.sLocale },
      { label: 'Password', path: 'password' },
    ],
  },
  {
    heading: 'Privacy',
    rows: [
      { label: 'Profile View', path: 'privacy-view', note: setting.sauth_view },
      { label: 'Profile Search', path: 'privacy-browse', note: t(isSet(setting.search) ? 'On' : 'Off') },
      { label: 'Profile Posting', path: 'privacy-comment', note: setting.sauth_comment },
      { label: 'Activity', path: 'privacy-activity' },
      { label: 'Block Members', path: 'privacy-block' },
    ],
  },
  { heading: 'Notification', rows: [{ label: 'Notification Alert', path: 'notification-email' }] },
  { heading: 'Networks', rows: [{ label: 'Join Networks', path: 'networks' }] },
  { rows: [{ label: 'Delete Your Account', path: 'delete-account' }] },
]
