import { ref } from 'vue'
import { openSheet } from '@/global/dialog/overlay'
import { $modal } from '@/global/dialog/modal'
import { type English, t } from '@/global/language/language'
import { changeLanguage } from '@/global/session/other-language'
import { headers } from '@/global/request/http2'
import { $site } from '@/settings/site'
import { getLocaleName } from './account/locales'

interface Row {
  label: English
  /** The current value, in the words of the site. */
  note?: unknown
  url?: string
  /** What a tap on the row does, if it doesn't open a screen. */
  run?: () => void
}

const toSettingsAddress = (path: string) => '#/app/settings/' + path

/** Returns the rows of the settings page. `setting` has the current values, from the member's record. */
export const getSettingGroups = (setting: Record<string, unknown>): { heading?: English; rows: Row[] }[] => [
  {
    heading: 'General',
    rows: [
      { label: 'Email address', url: toSettingsAddress('general-email'), note: setting.email },
      { label: 'Timezone', url: toSettingsAddress('general-timezone'), note: setting.sTimezone },
      { label: 'Locale', url: toSettingsAddress('general-locale'), note: getLocaleName(setting.sLocale) },
      ...getLanguageRow(),
      { label: 'Password', url: toSettingsAddress('password') },
    ],
  },
  {
    heading: 'Privacy',
    rows: [
      { label: 'Profile View', url: toSettingsAddress('privacy-view'), note: setting.sauth_view },
      { label: 'Profile Search', url: toSettingsAddress('privacy-browse') },
      { label: 'Profile Posting', url: toSettingsAddress('privacy-comment'), note: setting.sauth_comment },
      { label: 'Activity', url: toSettingsAddress('privacy-activity') },
      { label: 'Block Members', url: toSettingsAddress('privacy-block') },
    ],
  },
  { heading: 'Notification', rows: [{ label: 'Notification Alert', url: toSettingsAddress('notification-email') }] },
  { heading: 'Networks', rows: [{ label: 'Join Networks', url: toSettingsAddress('networks') }] },
  { heading: 'Help', rows: [{ label: 'Send Feedback', url: '#/app/feedback' }] },
  { rows: [{ label: 'Delete Your Account', url: toSettingsAddress('delete-account') }] },
]

/** The language that the member has chosen, while its phrases are loading. */
const nextLanguage = ref<string>()

/** Returns the row for the app's language, if there is a choice. The row "Locale" is for the site's own texts. */
function getLanguageRow(): [Row] | [] {
  const { options } = $site.lang
  if (options.length < 2) return []
  // The header `kl4lang` tells the site the app's language.
  const currentLanguage = nextLanguage.value ?? headers.kl4lang
  const isChosen = ({ lang }: { lang: string }) => lang === currentLanguage
  const openLanguageSheet = () =>
    openSheet(
      options.map(option => ({
        text: ['%s', option.name],
        chosen: isChosen(option),
        run: () => switchLanguage(option.lang),
      })),
    )
  return [{ label: 'Language', note: options.find(isChosen)?.name, run: openLanguageSheet }]
}

/** Does nothing while another language is loading. */
async function switchLanguage(lang: string) {
  if (nextLanguage.value) return
  nextLanguage.value = lang
  const isLoaded = await changeLanguage(lang)
  nextLanguage.value = undefined
  if (!isLoaded) void $modal.alert(t('Can not load data from server'))
}
