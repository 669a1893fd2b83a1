import dayjs, { type Dayjs, type PluginFunc } from 'dayjs'
import localizedFormat from 'dayjs/plugin/localizedFormat'
import relativeTime from 'dayjs/plugin/relativeTime'
import { shallowRef } from 'vue'

export type Phrases = Record<string, string>

/**
 * The translations, by the English texts in the code. A text without a translation is shown in English. Whatever Vue
 * renders with them is rendered again when the language changes. The object has no prototype, because that would seem
 * to have a translation for "constructor".
 */
export const phrases = shallowRef<Phrases>(Object.create(null))
let rules = new Intl.PluralRules('en')

/** Dates follow the language, too, even if they were created before it changed: dayjs calls `$locale` for each text. */
const followLanguage: PluginFunc = (_options, { prototype }) => {
  Object.assign(prototype, {
    $locale(this: Dayjs) {
      // Makes Vue render the date again when the language changes.
      void phrases.value
      return dayjs.Ls[dayjs.locale()]
    },
  })
}

dayjs.extend(followLanguage)
dayjs.extend(relativeTime)
dayjs.extend(localizedFormat)

/** Changes the language of all texts and dates. `locale` is a locale of dayjs, or its name there. */
export function setLanguage(language: string, locale: string | ILocale, texts?: Phrases): void {
  try {
    rules = new Intl.PluralRules(language)
    document.documentElement.lang = language
  } catch (error) {
    // Some sites use names for their languages that no browser knows.
    console.warn(error)
  }
  dayjs.locale(locale)
  phrases.value = Object.assign(Object.create(null), texts)
}

/**
 * A text of the app, in English as it stands in the code. Settings, such as the label of a field, contain the English text,
 * and the component that shows the field translates it. The type accepts literals, but no `string`, because a text that is
 * already translated, was put together or came from the server has no translation.
 */
export type English = Capitalize<string> | Uncapitalize<string>

/** A text that may have values in it: `['Hide all from %s', name]`. */
export type Sentence = English | readonly [English, ...(string | number)[]]

/**
 * Translates a text and fills in its values: `t('%s of %s', 1, 3)` or `t(['%s of %s', 1, 3])`. A translation can
 * reorder them: "%2$s, %1$s".
 */
export function t(sentence: Sentence, ...more: (string | number)[]): string {
  const [text, ...values] = typeof sentence === 'string' ? [sentence, ...more] : sentence
  const translation = phrases.value[text] ?? text
  let next = 0
  // "%2$s" stands for the second value, and "%s" for the next one.
  return translation.replace(/%(?:(\d+)\$)?s/g, (placeholder, position?: string) => {
    const value = values[position ? Number(position) - 1 : next++]
    return isolateRtlText(String(value ?? placeholder))
  })
}

/**
 * Encloses Arabic and Hebrew names in invisible marks. Without them, such a name would change the order of the words
 * around it.
 */
const isolateRtlText = (name: string): string =>
  /[\p{Script=Arabic}\p{Script=Hebrew}]/u.test(name) ? `\u2068${name}\u2069` : name

/**
 * Like `t`, but for values that aren't texts, such as links. Returns a list of the values and the texts between them.
 */
export function translateParts<T>(text: English, values: T[]): (string | T)[] {
  // Each value is replaced by its index, between two signs that no text has. So every second part is an index.
  const marks = values.map((_, i) => `\0${i}\0`)
  return t(text, ...marks)
    .split('\0')
    .map((part, i) => (i % 2 ? values[+part]! : part))
    .filter(part => part !== '')
}

/** "Location: Porto" */
export const withLabel = (label: English, value: string | number): string => t('%s: %s', t(label), value)

/**
 * `plural(2, '%s comment', '%s comments')` is "2 comments". For 1, the singular is used even in languages with one form for
 * all numbers, such as Japanese, because a text without a translation is shown in English.
 */
export const plural = (count: number, one: English, many: English): string =>
  t(count === 1 || rules.select(count) === 'one' ? one : many, count)
