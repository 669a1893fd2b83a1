import dayjs, { type Dayjs, type PluginFunc } from 'dayjs'
import localizedFormat from 'dayjs/plugin/localizedFormat'
import relativeTime from 'dayjs/plugin/relativeTime'
import { shallowRef } from 'vue'

export type Phrases = Record<string, string>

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

/** Shows everything in this language from now on. `locale` is that of the date library. */
export function speak(language: string, locale: string | ILocale, texts?: Phrases): void {
  try {
    rules = new Intl.PluralRules(language)
    document.documentElement.lang = language
  } catch (error) {
    // Some sites name their languages in a way that no phone knows.
    console.warn(error)
  }
  dayjs.locale(locale)
  phrases.value = Object.assign(Object.create(null), texts)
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
export function translateParts<T>(text: English, values: T[]): (string | T)[] {
  const marks = values.map((_, i) => `\0${i}\0`)
  return t(text, ...marks)
    .split('\0')
    .map((part, i) => (i % 2 ? values[+part]! : part))
    .filter(part => part !== '')
}

/** "Location: Porto" */
export const withLabel = (label: English, value: string | number): string => t('%s: %s', t(label), value)

/**
 * `plural(2, 'comment', 'comments')`. Japanese has one form for all numbers, but a text without a translation stays
 * English: "2 comments".
 */
export const plural = (count: number, one: English, many: English): string =>
  t(count === 1 || rules.select(count) === 'one' ? one : many, count)
