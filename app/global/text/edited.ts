import { plainText } from './markup'

/** Nothing to read, see or hear: what is left in a box for markup once somebody has emptied it. */
export const isBlank = (html: string): boolean =>
  !plainText(html) && !/<(?:img|iframe|video|audio|embed|object)\b/i.test(html)

/** Takes out what browsers leave in a text that is being edited: hard spaces, and elements that hold nothing. */
export const tidyEdited = (html: string): string =>
  html.replace(
    /<(?!t[dh]\b)([a-z]\w*)>((?:\s|&nbsp;)*)<\/\1>|<[^>]*>|(?:\s|&nbsp;)+/gi,
    (found, empty?: string, within?: string) => {
      if (found.startsWith('<') && !empty) return found
      const space = within ?? found
      return /&|\u00a0/.test(space) ? ' ' : space
    },
  )
