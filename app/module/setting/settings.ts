import { ref } from 'vue'
import { openSheet } from '@/global/dialog/overlay'
import { $modal } from '@/global/dialog/modal'
import { type English, t } from '@/global/language/language'
import { changeLanguage } from '@/global/session/other-language'
import { headers } from '@/global/request/http2'
import { $site } from '@/settings/site'
import { nameLocale } from './account/locales'

interface Row {
  label: English
  /** The current setting, as the site words it. */
  note?: unknown
  url?: string
  /** For a row that opens no screen. */
  run?: () => void
}

const at = (path: string) => '#/app/settings/' + path

/** The settings page. `setting` is what the member's record says. */
export const getGroups = (setting: Record<string, unknown>): { heading?: English; rows: Row[] }[] => [
  {
    heading: 'General',
    rows: [
      { label: 'Email address', url: at('general-email'), note: setting.email },
      { label: 'Timezone', url: at('general-timezone'), note: setting.sTimezone },
      { label: 'Locale', url: at('general-locale'), note: nameLocale(setting.sLocale) },
      ...getLanguage(),
      { label: 'Password', url: at('password') },
    ],
  },
  {
    heading: 'Privacy',
    rows: [
      { label: 'Profile View', url: at('privacy-view'), note: setting.sauth_view },
      { label: 'Profile Search', url: at('privacy-browse') },
      { label: 'Profile Posting', url: at('privacy-comment'), note: setting.sauth_comment },
      { label: 'Activity', url: at('privacy-activity') },
      { label: 'Block Members', url: at('privacy-block') },
    ],
  },
  { heading: 'Notification', rows: [{ label: 'Notification Alert', url: at('notification-email') }] },
  { heading: 'Networks', rows: [{ label: 'Join Networks', url: at('networks') }] },
  { heading: 'Help', rows: [{ label: 'Send Feedback', url: '#/app/feedback' }] },
  { rows: [{ label: 'Delete Your Account', url: at('delete-account') }] },
]

/** What the member has chosen, until the site's phrases have come. */
const nextLanguage = ref<string>()

/** That of the app, where there is a choice. The locale is how the site writes to the member. */
function getLanguage(): Row[] {
  const { options } = $site.lang
  const isChosen = ({ lang }: { lang: string }) => lang === (nextLanguage.value ?? headers.kl4lang)
  const run = () =>
    openSheet(
      options.map(option => ({
        text: ['%s', option.name],
        chosen: isChosen(option),
        run: () => choose(option.lang),
      })),
    )
  return options.length > 1 ? [{ label: 'Language', note: options.find(isChosen)?.name, run }] : []
}

async function choose(lang: string) {
  if (nextLanguage.value) return
  nextLanguage.value = lang
  const isSpoken = await changeLanguage(lang)
  nextLanguage.value = undefined
  if (!isSpoken) void $modal.alert(t('Can not load data from server'))
}
