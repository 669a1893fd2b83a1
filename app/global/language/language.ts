import dayjs from 'dayjs'
import localizedFormat from 'dayjs/plugin/localizedFormat'
import relativeTime from 'dayjs/plugin/relativeTime'
import { $site } from '@/settings/site'
import { headers } from '@/global/request/http2'
import { storage } from '@/global/device/storage'

dayjs.extend(relativeTime)
dayjs.extend(localizedFormat)

/** The translations, by the English texts that stand in the code. A text without one is shown as it is. */
export const phrases: Record<string, string> = Object.create(null)
let rules = new Intl.PluralRules('en')

/** Sets the language until the app ends. It's also sent with every request. */
export async function startLanguage(): Promise<void> {
  headers.kl4lang = storage.get('lang') || $site.lang.def
  // Sites also write "pt_BR". Some name their languages in a way that no phone knows.
  const language = headers.kl4lang.replace('_', '-')
  try {
    rules = new Intl.PluralRules(language)
  } catch (error) {
    console.warn(error)
  }
  if (language === 'en') return
  const { default: locales } = await import('./locales')
  const load = locales[`/node_modules/dayjs/esm/locale/${language.toLowerCase()}.js`]
  const locale = await load?.().catch(() => undefined)
  if (locale) dayjs.locale(locale.default)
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
  return (phrases[text] ?? text).replace(/%(?:(\d+)\$)?s/g, (place, position) =>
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
