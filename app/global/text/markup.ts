import { readText } from '@/global/request/values'

/** Leaves at most eight accents on a letter. With thousands of them, browsers need seconds to draw it. */
export const thinAccents = (text: string): string => text.replace(/(\p{M}{8})\p{M}+/gu, '$1')

const signs: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '\u00a0': '&nbsp;' }

/** Turns plain text into markup. */
export const escapeHTML = (text: unknown): string => readText(text).replace(/[&<>\u00a0]/g, sign => signs[sign]!)

// Browsers never take the content of a text area for markup.
const reader = document.createElement('textarea')

/**
 * To be called before a browser takes apart markup from outside. The fields of a form pass for its own properties: one
 * named "childNodes" would hide all that the form holds. What takes its place is as long, and begins and ends like it.
 */
export const withoutForms = (html: string): string => html.replace(/<(\/?)form(?=[\s/>])/gi, '<$1main')

/** Turns "&amp;" and its like into their characters. Markup in the text stays text. */
export function unescapeHTML(text: unknown): string {
  const html = readText(text)
  if (!html.includes('&')) return html
  // Encoded first: a closing tag would end the text area, and the browser would change the line ends. It would also read
  // "&section=2" in an address as "§ion=2".
  reader.innerHTML = html.replace(/[<\r]|&(?!#?\w+;)/g, sign => `&#${sign.charCodeAt(0)};`)
  return reader.textContent
}

export function stripTags(html: unknown): string {
  const text = readText(html)
  // Only up to the last ">": if thousands of "<" follow it, the search for the end of each would take seconds.
  const end = text.lastIndexOf('>') + 1
  return text.slice(0, end).replace(/<[^>]+>/g, '') + text.slice(end)
}

/** The text that a person reads in some markup, with its line breaks. */
export function plainLines(html: unknown): string {
  // To save time, a comment or a tag that isn't closed ends with the text.
  const text = readText(html)
    .replace(/<!--.*?(?:-->|$)|<(script|style)\b.*?(?:<\/\1>|$)/gis, '')
    .replace(/<(?:br|\/(?:p|div|li|h\d|td|th|tr))\b[^>]*(?:>|$)\s*/gi, '\n')
  return thinAccents(unescapeHTML(stripTags(text))).trim()
}

/**
 * The text of a name, a title or any other single line, which the site sends as markup, too:
 *
 *     <h2 class="one-line">{{ plainText(goal.getTitle()) }}</h2>
 */
export const plainText = (html: unknown): string => plainLines(html).replace(/[ \t\r\n]+/g, ' ')

/** What a screen reader calls a button that stands in many rows: its text, and the title of what it's about. */
export const labelInRow = (text: string, title: unknown): string => `${text} ${plainText(title)}`

/**
 * Cuts a plain text after so many characters, as a person counts them: an emoji is one. It ends with a whole word, unless
 * that is a very long one.
 */
export function cutText(text: unknown, limit: number): string {
  const whole = readText(text)
  if (whole.length <= limit) return whole
  // Even the longest emoji has fewer than 20 parts, so this is enough to find all characters within the limit.
  const start = whole.slice(0, limit * 20)
  let count = 0
  for (const { index } of new Intl.Segmenter().segment(start))
    if (count++ === limit) return endWord(whole, index) + '...'
  return start.length < whole.length ? start + '...' : whole
}

const LONGEST_WORD = 30

function endWord(text: string, end: number): string {
  const start = text.slice(0, end)
  const word = /\s/.test(text[end]!) ? '' : (/\s\S*$/.exec(start.slice(-LONGEST_WORD))?.[0] ?? '')
  return start.slice(0, end - word.length).trimEnd()
}

/** Turns a text that was typed into markup, with its line breaks. */
export const toMarkup = (text: unknown): string => escapeHTML(text).replace(/\r?\n/g, '<br>')

/**
 * Answers markup for a text that the site sends either as markup or as it was typed. `toTyped` goes the other way.
 */
export function toHtml(text: unknown): string {
  const html = readText(text)
  return hasMarkup(html) || /<br\b/i.test(html) ? html : toMarkup(unescapeHTML(html))
}

/** The words of such a text. */
export const readWords = (text: unknown): string => plainText(toHtml(text))

/**
 * Whether a text was written with more than a keyboard. Line breaks don't count: the site turns typed ones into markup.
 */
export const hasMarkup = (text: unknown): boolean => /<\/[a-z]|<(?:hr|img)\b|<!--/i.test(readText(text))

/** Turns a text back into what was typed, for a field or a title. One that `hasMarkup` stays as it is. */
export const toTyped = (text: unknown): string =>
  hasMarkup(text) ? readText(text) : unescapeHTML(readText(text).replace(/<br ?\/?>(?:\r?\n)?/gi, '\n'))

/** "pending approval" becomes "Pending Approval". */
export const toTitleCase = (text: unknown): string =>
  plainText(text)
    .toLowerCase()
    .replace(/(^|\s)\S/g, start => start.toUpperCase())

/** Members write their pages without "http://". */
export function prepareUrl(address: unknown): string {
  const url = readText(address)
  return url.includes('://') ? url : 'http://' + url
}

/** The same for one that the member has typed, before it's sent: the site knows no longer beginnings than "https". */
export const completeUrl = (typed: string): string => (/^[a-z]{1,5}:\/\//i.test(typed) ? typed : 'http://' + typed)
