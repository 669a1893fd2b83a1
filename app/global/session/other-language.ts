import { $site } from '@/settings/site'
import { markAllOutdated } from '@/global/request/changes'
import { $http2, headers } from '@/global/request/http2'
import { storage } from '@/global/device/storage'
import { type Phrases, speak } from '@/global/language/language'
import { addOwnTexts } from './site-phrases'

/** The site's phrases in the last language. */
const KEY = 'phrases'
/** The first screen waits no longer than this for them. */
const LONGEST_WAIT = 2000

/** The phrases of the last start are there at once, and those that come now are for the next one. */
export async function startOther(lang: string): Promise<void> {
  const kept = storage.getRecord<{ lang: string; texts: Phrases }>(KEY)
  const loading = loadPhrases(lang)
  const waited = new Promise<undefined>(done => setTimeout(done, LONGEST_WAIT, undefined))
  const texts = kept?.lang === lang ? kept.texts : await Promise.race([loading, waited])
  await speakOther(lang, texts)
  if (!texts) void loading.then(late => late && speakOther(lang, late))
}

/** Changes the language at once. Answers whether the site has it: otherwise the last one stays. */
export async function changeLanguage(lang: string): Promise<boolean> {
  const last = headers.kl4lang
  headers.kl4lang = lang
  const texts = await loadPhrases(lang)
  if (texts) {
    storage.set('lang', lang)
    await speakOther(lang, texts)
    // The site's own texts are read again in this language.
    markAllOutdated()
  } else headers.kl4lang = last
  return !!texts
}

/** The app's own texts are in the default language. */
async function loadPhrases(lang: string): Promise<Phrases | undefined> {
  if (lang === $site.lang.def) return {}
  try {
    const reply = await $http2.get<Phrases>('core/phrases', {}, { kind: 'poll' })
    const texts = Object.fromEntries(Object.entries(reply).filter(([, text]) => text && typeof text === 'string'))
    storage.setRecord(KEY, { lang, texts })
    return texts
  } catch (error) {
    console.warn('core/phrases', error)
  }
}

async function speakOther(lang: string, texts?: Phrases): Promise<void> {
  // Sites also write "pt_BR".
  const language = lang.replace('_', '-')
  const locale = await loadLocale(language.toLowerCase())
  // The member may have chosen another one meanwhile.
  if (lang === headers.kl4lang) speak(language, locale, texts && addOwnTexts(texts))
}

/** The date library's languages, each in a file of its own. */
const locales = import.meta.glob<{ default: ILocale }>(['/node_modules/dayjs/esm/locale/*.js', '!**/en.js'])

/** Those that it calls otherwise than browsers and sites do. */
const renamed: Record<string, string> = { fil: 'tl-ph', hy: 'hy-am', no: 'nb', pa: 'pa-in' }

/** There is a "pt-br", but no "de-de". */
async function loadLocale(language: string): Promise<string | ILocale> {
  const short = language.split('-')[0]!
  const [load] = [language, short, renamed[short]].flatMap(
    name => locales[`/node_modules/dayjs/esm/locale/${name}.js`] ?? [],
  )
  const locale = await load?.().catch(() => undefined)
  return locale ? mendNoon(locale.default) : 'en'
}

/** In Arabic and Khmer, the library puts the same sign behind noon as behind midnight. */
function mendNoon(locale: ILocale & { meridiem?: (hour: number, minute?: number) => string }) {
  const { meridiem } = locale
  if (!meridiem || meridiem(12, 0) !== meridiem(0, 0)) return locale
  return { ...locale, meridiem: (hour: number) => meridiem(hour === 12 ? 13 : hour) }
}
