import { readText } from '@/global/request/values'
import { plainText } from './markup'

/** Whether a text has nothing to read, see or hear. Tags may be left in it after the member has emptied its text box. */
export const isBlank = (html: string): boolean =>
  !plainText(html) && !/<(?:img|iframe|video|audio|embed|object)\b/i.test(html)

/** Returns markup as it is, but an empty text if it `isBlank`. */
export function blankToEmpty(value: unknown): string {
  const html = readText(value)
  return isBlank(html) ? '' : html
}

/** Removes the hard spaces and empty elements that browsers leave in a text while the member is typing. */
export const removeTypingLeftovers = (html: string): string =>
  html.replace(
    /<(?!t[dh]\b)([a-z]\w*)>((?:\s|&nbsp;)*)<\/\1>|<[^>]*>|(?:\s|&nbsp;)+/gi,
    (found, emptyElement?: string, spacesInElement?: string) => {
      const isOtherTag = found.startsWith('<') && !emptyElement
      if (isOtherTag) return found
      const spaces = spacesInElement ?? found
      const hasHardSpace = /&|\u00a0/.test(spaces)
      return hasHardSpace ? ' ' : spaces
    },
  )
