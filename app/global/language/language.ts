import dayjs from 'dayjs'
import localizedFormat from 'dayjs/plugin/localizedFormat'
import relativeTime from 'dayjs/plugin/relativeTime'
import { $site } from '@/settings/site'
import { headers } from '@/global/request/http'
import { storage } from '@/global/device/storage'

dayjs.extend(relativeTime)
dayjs.extend(localizedFormat)

/** Texts are their own keys: what no phrase replaces shows as it is written. */
export const phrases: Record<string, string> = Object.create(null)
let rules = new Intl.PluralRules('en')

/** Fixes the language for the whole run and sends it with every request. */
export async function startLanguage(): Promise<void> {
  headers.kl4lang = storage.get('lang') || $site.lang.def
  // Sites write "pt_BR" as well, and some have names of their own, which no phone knows.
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

/** `t('%s of %s', 1, 3)`; a translation may turn the order with "%1$s" and "%2$s". */
export function t(text: string, ...values: (string | number)[]): string {
  let next = 0
  return (phrases[text] ?? text).replace(/%(?:(\d+)\$)?s/g, (place, position) =>
    isolate(String(values[position ? position - 1 : next++] ?? place)),
  )
}

/** Signs that nobody sees keep an Arabic or a Hebrew name from turning the words around it. */
const isolate = (name: string): string =>
  /[\p{Script=Arabic}\p{Script=Hebrew}]/u.test(name) ? `\u2068${name}\u2069` : name

/** The same for values that are more than text, such as links: answers the texts between them and the values, in order. */
export function fillPlaces<T>(text: string, values: T[]): (string | T)[] {
  const marks = values.map((_, i) => `\0${i}\0`)
  return t(text, ...marks)
    .split('\0')
    .map((part, i) => (i % 2 ? values[+part]! : part))
    .filter(part => part !== '')
}

/** `plural(2, 'comment', 'comments')`; further forms for languages that have them. */
export function plural(count: number, ...forms: string[]): string {
  return t(forms[Math.min(pluralIndex(count), forms.length - 1)]!, count)
}

/** The place of a number's form in the language's own order: 0 for 1 and 1 for all others in English. */
function pluralIndex(count: number): number {
  const order = ['zero', 'one', 'two', 'few', 'many', 'other']
  const categories = [...rules.resolvedOptions().pluralCategories].sort((a, b) => order.indexOf(a) - order.indexOf(b))
  return categories.indexOf(rules.select(count))
}
