import { readText } from '@/global/request/values'
import { plainText } from './markup'

/** A text that was emptied in an editor still holds some tags, but nothing to read, see or hear. */
export const isBlank = (html: string): boolean =>
  !plainText(html) && !/<(?:img|iframe|video|audio|embed|object)\b/i.test(html)

/** Reads markup of the site's, and answers nothing for such a text. */
export function blankToEmpty(value: unknown): string {
  const html = readText(value)
  return isBlank(html) ? '' : html
}

/** While the member is typing, browsers leave hard spaces and empty elements in a text. This takes them out. */
export const tidyEdited = (html: string): string =>
  html.replace(
    /<(?!t[dh]\b)([a-z]\w*)>((?:\s|&nbsp;)*)<\/\1>|<[^>]*>|(?:\s|&nbsp;)+/gi,
    (found, empty?: string, within?: string) => {
      if (found.startsWith('<') && !empty) return found
      const space = within ?? found
      return /&|\u00a0/.test(space) ? ' ' : space
    },
  )
