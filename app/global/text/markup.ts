import { readText } from '@/global/request/values'

/** Leaves at most eight accents on a letter. With thousands of them, browsers need seconds to draw it. */
export const limitAccents = (text: string): string => text.replace(/(\p{M}{8})\p{M}+/gu, '$1')

const signs: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '\u00a0': '&nbsp;' }

/** Turns plain text into markup. */
export const escapeHTML = (text: unknown): string => readText(text).replace(/[&<>\u00a0]/g, sign => signs[sign]!)

/**
 * Turns each `<form>` into a `<main>`. To be called before a browser parses markup from outside: a field named "childNodes"
 * would replace the form's own property of that name, and so hide all that the form holds. `<main>` is parsed in the same
 * way and is as long, so all positions in the text stay the same.
 */
export const replaceFormTags = (html: string): string => html.replace(/<(\/?)form(?=[\s/>])/gi, '<$1main')

// Decodes "&amp;" and its like. It's a text area, because browsers never take the content of a text area for markup.
const decoder = document.createElement('textarea')

/** Turns "&amp;" and its like into their characters. Markup in the text stays text. */
export function unescapeHTML(text: unknown): string {
  const html = readText(text)
  if (!html.includes('&')) return html
  // Some characters are encoded first. Otherwise a closing tag would end the text area, and the browser would change line
  // ends, and read "&section=2" in an address as "§ion=2".
  decoder.innerHTML = html.replace(/[<\r]|&(?!#?\w+;)/g, sign => `&#${sign.charCodeAt(0)};`)
  return decoder.textContent
}

export function stripTags(html: unknown): string {
  const text = readText(html)
  // Searches only up to the last ">". If thousands of "<" follow it, the search for the end of each would take seconds.
  const end = text.lastIndexOf('>') + 1
  return text.slice(0, end).replace(/<[^>]+>/g, '') + text.slice(end)
}

/** Comments, scripts and styles. One that is never closed goes on to the end, because a better guess would take too long. */
const INVISIBLE = /<!--.*?(?:-->|$)|<(script|style)\b.*?(?:<\/\1>|$)/gis
/** A `<br>`, or the end of a paragraph, a row and the like. */
const LINE_END = /<(?:br|\/(?:p|div|li|h\d|td|th|tr))\b[^>]*(?:>|$)\s*/gi

/** Returns the text that a person reads in some markup, with its line breaks. */
export function plainLines(html: unknown): string {
  const text = readText(html).replace(INVISIBLE, '').replace(LINE_END, '\n')
  return limitAccents(unescapeHTML(stripTags(text))).trim()
}

/**
 * Returns the plain text of a name, a title or any other single line. The site sends even these as markup, so each template
 * needs this:
 *
 *     <h2 class="one-line">{{ plainText(goal.getTitle()) }}</h2>
 */
export const plainText = (html: unknown): string => plainLines(html).replace(/[ \t\r\n]+/g, ' ')

/** Returns the label of a button that is in every row of a list, for screen readers: "Remove Ana Prado". */
export const getButtonLabel = (action: string, rowTitle: unknown): string => `${action} ${plainText(rowTitle)}`

/**
 * Cuts a plain text to `limit` characters, and counts an emoji as one. The text then ends with a whole word, unless
 * that word is very long.
 */
export function cutText(text: unknown, limit: number): string {
  const whole = readText(text)
  if (whole.length <= limit) return whole
  // Only the beginning is searched, to be quick. It has all characters within the limit, because even the longest emoji has
  // fewer than 20 parts.
  const start = whole.slice(0, limit * 20)
  let count = 0
  for (const { index } of new Intl.Segmenter().segment(start)) {
    if (count === limit) return cutAtWord(whole, index) + '...'
    count++
  }
  // The text has fewer characters than `limit`. Only if some of them have dozens of accents, it's longer than `start`.
  return start.length < whole.length ? start + '...' : whole
}

/** Returns the text up to `end`. If that's in the middle of a word, the word is left out, unless it's very long. */
function cutAtWord(text: string, end: number): string {
  const start = text.slice(0, end)
  const endsWithWholeWord = /\s/.test(text[end]!)
  const words = endsWithWholeWord ? start : start.replace(/\s\S{0,29}$/, '')
  return words.trimEnd()
}

/**
 * Whether a text is markup, and not typed. `<br>` doesn't count, because the site also turns typed line breaks into that.
 */
export const hasMarkup = (text: unknown): boolean => /<\/[a-z]|<(?:hr|img)\b|<!--/i.test(readText(text))

/** Turns a text that was typed into markup. Its line breaks become `<br>`. */
export const toMarkup = (text: unknown): string => escapeHTML(text).replace(/\r?\n/g, '<br>')

/** Returns markup for a text that the site sends either as markup or as it was typed. `toTypedText` does the reverse. */
export function ensureMarkup(text: unknown): string {
  const html = readText(text)
  const hasLineBreaks = /<br\b/i.test(html)
  // A typed text may come with "&amp;" for "&", which mustn't be encoded twice.
  return hasMarkup(html) || hasLineBreaks ? html : toMarkup(unescapeHTML(html))
}

/** Returns the plain text of something that is either markup or a typed text. */
export const ensurePlainText = (text: unknown): string => plainText(ensureMarkup(text))

/** Turns a text from the site back into what was typed, for a text field or a title. Texts with markup stay as they are. */
export const toTypedText = (text: unknown): string =>
  hasMarkup(text) ? readText(text) : unescapeHTML(readText(text).replace(/<br ?\/?>(?:\r?\n)?/gi, '\n'))

/** "pending approval" becomes "Pending Approval". */
export const toTitleCase = (text: unknown): string =>
  plainText(text)
    .toLowerCase()
    .replace(/(^|\s)\S/g, start => start.toUpperCase())

/** Adds "http://" to an address from the site if it has no scheme, because many members leave that out. */
export function prepareUrl(address: unknown): string {
  const url = readText(address)
  return url.includes('://') ? url : 'http://' + url
}

/** Adds "http://" to an address that was typed, before it's sent. The site knows only schemes of up to five letters. */
export const completeUrl = (typed: string): string => (/^[a-z]{1,5}:\/\//i.test(typed) ? typed : 'http://' + typed)
