import dayjs, { type Dayjs, type PluginFunc } from 'dayjs'
import localizedFormat from 'dayjs/plugin/localizedFormat'
import relativeTime from 'dayjs/plugin/relativeTime'
import { shallowRef } from 'vue'
import { $site } from '@/settings/site'
import { outdate } from '@/global/request/changes'
import { $http2, headers } from '@/global/request/http2'
import { isRefused } from '@/global/request/reply'
import { storage } from '@/global/device/storage'

type Phrases = Record<string, string>

/**
 * The translations, by the English texts that stand in the code. A text without one is shown as it is. Whatever is
 * drawn with them is drawn again in the next language.
 */
export const phrases = shallowRef<Phrases>(Object.create(null))
let rules = new Intl.PluralRules('en')

/** Makes dates follow the language, too, also those that were made before it changed. */
const followLanguage: PluginFunc = (_options, { prototype }) => {
  Object.assign(prototype, {
    $locale(this: Dayjs) {
      void phrases.value
      return dayjs.Ls[dayjs.locale()]
    },
  })
}

dayjs.extend(followLanguage)
dayjs.extend(relativeTime)
dayjs.extend(localizedFormat)

/** The site's phrases in the last language. */
const KEY = 'phrases'
/** The first screen waits no longer than this for them. */
const LONGEST_WAIT = 2000

/**
 * Begins in the language that the member has chosen. The phrases of the last start are there at once; those that come
 * now are for the next one.
 */
export async function startLanguage(): Promise<void> {
  const lang = storage.get('lang') || $site.lang.def
  headers.kl4lang = lang
  const kept = storage.getRecord<{ lang: string; texts: Phrases }>(KEY)
  const loading = loadPhrases(lang)
  if (kept?.lang === lang) return speak(lang, kept.texts)
  const spoken = loading.then(texts => speak(lang, texts))
  await Promise.race([spoken, new Promise(done => setTimeout(done, LONGEST_WAIT))])
}

/** Changes the language at once. Answers whether the site has it: otherwise the last one stays. */
export async function changeLanguage(lang: string): Promise<boolean> {
  const last = headers.kl4lang
  headers.kl4lang = lang
  const texts = await loadPhrases(lang)
  if (texts) {
    storage.set('lang', lang)
    await speak(lang, texts)
    // The site's own texts are read again in this language.
    outdate()
  } else headers.kl4lang = last
  return !!texts
}

/** The app's own texts are in the default language. */
async function loadPhrases(lang: string): Promise<Phrases | undefined> {
  if (lang === $site.lang.def) return {}
  try {
    const reply = await $http2.get<Phrases>('core/phrases', {}, { isPoll: true })
    if (isRefused(reply)) throw new Error(reply.error_message)
    const texts = Object.fromEntries(Object.entries(reply).filter(([, text]) => text && typeof text === 'string'))
    storage.setRecord(KEY, { lang, texts })
    return texts
  } catch (error) {
    console.warn('core/phrases', error)
  }
}

async function speak(lang: string, texts?: Phrases): Promise<void> {
  // Sites also write "pt_BR". Some name their languages in a way that no phone knows.
  const language = lang.replace('_', '-')
  const locale = await loadLocale(language.toLowerCase())
  // The member may have chosen another one meanwhile.
  if (lang !== headers.kl4lang) return
  try {
    rules = new Intl.PluralRules(language)
    document.documentElement.lang = language
  } catch (error) {
    console.warn(error)
  }
  dayjs.locale(locale)
  phrases.value = Object.assign(Object.create(null), texts)
}

async function loadLocale(language: string): Promise<string | ILocale> {
  if (language === 'en') return language
  try {
    const { default: locales } = await import('./locales')
    // There is a "pt-br", but no "de-de".
    const [load] = [language, language.split('-')[0]].flatMap(
      name => locales[`/node_modules/dayjs/esm/locale/${name}.js`] ?? [],
    )
    return load ? (await load()).default : 'en'
  } catch {
    return 'en'
  }
}

/**
 * A text of the app's own as it stands in the code. In tables of data it's in English, and whoever draws the table
 * translates it. The type takes nothing else: what was translated already, was put together or came from the site would
 * find no translation.
 */
export type English = Capitalize<string> | Uncapitalize<string>

/** One that may have values in it: `['Hide all from %s', name]`. */
export type Sentence = English | readonly [English, ...(string | number)[]]

/** Translates `t('%s of %s', 1, 3)`. A translation can change the order with "%1$s" and "%2$s". */
export function t(sentence: Sentence, ...more: (string | number)[]): string {
  const [text, ...values] = typeof sentence === 'string' ? [sentence, ...more] : sentence
  let next = 0
  return (phrases.value[text] ?? text).replace(/%(?:(\d+)\$)?s/g, (place, position) =>
    isolate(String(values[position ? position - 1 : next++] ?? place)),
  )
}

/**
 * An Arabic or Hebrew name would change the order of the words around it, if it weren't enclosed in these invisible
 * signs.
 */
const isolate = (name: string): string =>
  /[\p{Script=Arabic}\p{Script=Hebrew}]/u.test(name) ? `\u2068${name}\u2069` : name

/** Like `t`, for values that aren't texts, such as links: answers a list of them and of the texts between them. */
export function fillPlaces<T>(text: English, values: T[]): (string | T)[] {
  const marks = values.map((_, i) => `\0${i}\0`)
  return t(text, ...marks)
    .split('\0')
    .map((part, i) => (i % 2 ? values[+part]! : part))
    .filter(part => part !== '')
}

/** `plural(2, 'comment', 'comments')`. A translation may have more forms than two. */
export function plural(count: number, ...forms: English[]): string {
  return t(forms[Math.min(pluralIndex(count), forms.length - 1)]!, count)
}

/** Which of the forms to take. In English that is 0 for the number 1, and 1 for all others. */
function pluralIndex(count: number): number {
  const order = ['zero', 'one', 'two', 'few', 'many', 'other']
  const categories = [...rules.resolvedOptions().pluralCategories].sort((a, b) => order.indexOf(a) - order.indexOf(b))
  return categories.indexOf(rules.select(count))
}
