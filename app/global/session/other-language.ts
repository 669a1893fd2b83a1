import { $site } from '@/settings/site'
import { markAllOutdated } from '@/global/request/changes'
import { $http2, headers } from '@/global/request/http2'
import { storage } from '@/global/device/storage'
import { type Phrases, setLanguage } from '@/global/language/language'
import { unescapeHTML } from '@/global/text/markup'
import { toAppTranslations } from './site-phrases'

/** The storage key for the site's translations into the last chosen language. */
const KEY = 'phrases'
/** The first screen waits no longer than this for the translations. */
const LONGEST_WAIT = 2000

/**
 * Starts the app in another language than English. It uses the translations that were stored at the last start, if any,
 * and loads new ones for the next start.
 */
export async function startInLanguage(lang: string): Promise<void> {
  const kept = storage.getRecord<{ lang: string; texts: Phrases }>(KEY)
  const loading = downloadPhrases(lang)
  const timeout = new Promise<undefined>(done => setTimeout(done, LONGEST_WAIT, undefined))
  const texts = kept?.lang === lang ? kept.texts : await Promise.race([loading, timeout])
  await applyLanguage(lang, texts)
  // The app starts in English if the translations aren't there in time, and changes its language when they are.
  if (!texts) void loading.then(lateTexts => lateTexts && applyLanguage(lang, lateTexts))
}

/** Changes the language. If the site's translations can't be loaded, keeps the current language and returns false. */
export async function changeLanguage(lang: string): Promise<boolean> {
  const previous = headers.kl4lang
  headers.kl4lang = lang
  const texts = await downloadPhrases(lang)
  if (!texts) {
    headers.kl4lang = previous
    return false
  }
  storage.set('lang', lang)
  await applyLanguage(lang, texts)
  // The texts that come from the server must be read again in this language.
  markAllOutdated()
  return true
}

/** Loads and stores the translations. The default language needs none. */
async function downloadPhrases(lang: string): Promise<Phrases | undefined> {
  if (lang === $site.lang.def) return {}
  try {
    const reply = await $http2.get<Phrases>('core/phrases', {}, { kind: 'background' })
    // The site escapes its phrases like its other texts: "L&#039;adresse".
    const entries = Object.entries(reply).map(([phrase, text]) => [unescapeHTML(phrase), unescapeHTML(text)] as const)
    const texts = Object.fromEntries(entries.filter(([, text]) => text))
    storage.setRecord(KEY, { lang, texts })
    return texts
  } catch (error) {
    console.warn('core/phrases', error)
  }
}

async function applyLanguage(lang: string, texts?: Phrases): Promise<void> {
  // Some sites write "pt_BR" and not "pt-BR".
  const language = lang.replace('_', '-')
  const locale = await loadDayjsLocale(language.toLowerCase())
  // The member may have chosen another language meanwhile.
  if (lang === headers.kl4lang) setLanguage(language, locale, texts && toAppTranslations(texts))
}

/** The languages of dayjs, the date library. Each is loaded only when it's needed. */
const locales = import.meta.glob<{ default: ILocale }>(['/node_modules/dayjs/esm/locale/*.js', '!**/en.js'])

/** Languages for which dayjs has other codes than browsers and sites. */
const dayjsCodes: Record<string, string> = { fil: 'tl-ph', hy: 'hy-am', no: 'nb', pa: 'pa-in' }

/** Returns the dayjs locale of a language. If dayjs has none for the region, as for "de-de", returns the one for "de". */
async function loadDayjsLocale(language: string): Promise<string | ILocale> {
  const short = language.split('-')[0]!
  const codes = [language, short, dayjsCodes[short]]
  const load = codes.map(code => locales[`/node_modules/dayjs/esm/locale/${code}.js`]).find(Boolean)
  const locale = await load?.().catch(() => undefined)
  return locale ? fixNoon(locale.default) : 'en'
}

/** Corrects a fault of dayjs: in Arabic and Khmer it marks noon as "am", like midnight. */
function fixNoon(locale: ILocale & { meridiem?: (hour: number, minute?: number) => string }) {
  const { meridiem } = locale
  if (!meridiem || meridiem(12, 0) !== meridiem(0, 0)) return locale
  return { ...locale, meridiem: (hour: number) => meridiem(hour === 12 ? 13 : hour) }
}
