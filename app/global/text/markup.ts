import { readText } from '@/global/base/item/values'

/** A few thousand accents on one letter take a browser seconds. */
export const thinAccents = (text: string): string => text.replace(/(\p{M}{8})\p{M}+/gu, '$1')

const signs: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '\u00a0': '&nbsp;' }

/** Plain text as markup that shows it. */
export const escapeHTML = (text: unknown): string => readText(text).replace(/[&<>\u00a0]/g, sign => signs[sign]!)

// The content of a text area is never markup, whatever it says.
const reader = document.createElement('textarea')

/** Turns "&amp;" and its like into their characters. Markup in the text stays text. */
export function unescapeHTML(text: unknown): string {
  const html = readText(text)
  if (!html.includes('&')) return html
  // A closing tag would end the text area, and the parser takes line ends for its own.
  reader.innerHTML = html.replace(/[<\r]/g, sign => `&#${sign.charCodeAt(0)};`)
  return reader.textContent
}

export function stripTags(html: unknown): string {
  const text = readText(html)
  // Behind the last ">" no tag ends: a thousand opening signs there must not start a thousand searches.
  const end = text.lastIndexOf('>') + 1
  return text.slice(0, end).replace(/<[^>]+>/g, '') + text.slice(end)
}

/** The text that a person reads in some markup, with its line breaks. */
export function plainLines(html: unknown): string {
  // For the same reason these searches also end with the text.
  const text = readText(html)
    .replace(/<!--.*?(?:-->|$)|<(script|style)\b.*?(?:<\/\1>|$)/gis, '')
    .replace(/<(?:br|\/(?:p|div|li|h\d|td|th|tr))\b[^>]*(?:>|$)\s*/gi, '\n')
  return thinAccents(unescapeHTML(stripTags(text))).trim()
}

/**
 * Names, titles and other single lines come as markup, too. This is their text, to be drawn as text:
 *
 *     <h2 class="one-line">{{ plainText(goal.getTitle()) }}</h2>
 */
export const plainText = (html: unknown): string => plainLines(html).replace(/[ \t\r\n]+/g, ' ')

const characters = new Intl.Segmenter()

/** Cuts a plain text behind so many characters as a person counts them: an emoji is one. */
export function cutText(text: unknown, limit: number): string {
  const whole = readText(text)
  if (whole.length <= limit) return whole
  // The longest emoji has fewer than 20 parts. Whatever piles up more on one letter needn't be read to its end.
  const start = whole.slice(0, limit * 20)
  let count = 0
  for (const { index } of characters.segment(start)) if (count++ === limit) return whole.slice(0, index) + '...'
  return start.length < whole.length ? start + '...' : whole
}

/** What somebody typed, with its line breaks, as markup that shows it. */
export const toMarkup = (text: unknown): string => escapeHTML(text).replace(/\r?\n/g, '<br>')

/** For texts that the site sends either as markup or as they were typed. */
export function readTyped(text: unknown): string {
  const html = readText(text)
  return hasMarkup(html) || /<br\b/i.test(html) ? html : toMarkup(unescapeHTML(html))
}

/** More than what somebody typed: a line break may stand for a typed one. */
export const hasMarkup = (text: unknown): boolean => /<\/[a-z]|<(?:hr|img)\b|<!--/i.test(readText(text))

/** For the field that changes a text: as it was typed. One that `hasMarkup` stays as it came. */
export const readWritten = (text: unknown): string =>
  hasMarkup(text) ? readText(text) : unescapeHTML(readText(text).replace(/<br ?\/?>(?:\r?\n)?/gi, '\n'))

/** The site names states in any letters: "pending approval" becomes "Pending Approval". */
export const toTitleCase = (text: unknown): string =>
  plainText(text)
    .toLowerCase()
    .replace(/(^|\s)\S/g, start => start.toUpperCase())

/** Members write their pages without "http://". */
export function prepareUrl(address: unknown): string {
  const url = readText(address)
  return url.includes('://') ? url : 'http://' + url
}
