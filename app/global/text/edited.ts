import { readText } from '@/global/request/values'
import { plainText } from './markup'

/** Whether a text has nothing to read, see or hear. Tags may be left in it after the member has emptied its text box. */
export const isBlank = (html: string): boolean =>
  !plainText(html) && !/<(?:img|iframe|video|audio|embed|object)\b/i.test(html)

/** Returns markup as it is, but an empty text if it `isBlank`. */
export function dropBlankMarkup(value: unknown): string {
  const html = readText(value)
  return isBlank(html) ? '' : html
}

/** Removes the hard spaces and empty elements that browsers leave in a text while the member is typing. */
export const removeTypingLeftovers = (html: string): string =>
  html.replace(
    // Finds an empty element that isn't a table cell, or else any other tag, or else spaces between tags.
    /<(?!t[dh]\b)([a-z]\w*)>((?:\s|&nbsp;)*)<\/\1>|(<[^>]*>)|(?:\s|&nbsp;)+/gi,
    (found, _emptyElement?: string, spacesInElement?: string, otherTag?: string) => {
      if (otherTag) return otherTag
      const spaces = spacesInElement ?? found
      const hasHardSpace = /&|\u00a0/.test(spaces)
      return hasHardSpace ? ' ' : spaces
    },
  )
