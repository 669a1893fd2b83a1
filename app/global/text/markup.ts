const signs: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '\u00a0': '&nbsp;' }

/** Plain text as markup that shows it. */
export const escapeHTML = (text = ''): string => text.replace(/[&<>\u00a0]/g, sign => signs[sign]!)

// The content of a text area is never markup, whatever it says.
const reader = document.createElement('textarea')

/** Turns "&amp;" and its like into their characters. Markup in the text stays text. */
export function unescapeHTML(text?: string | null): string {
  return (text ?? '').replace(/&(?:#x?[\da-f]+|[a-z][a-z\d]*);?/gi, reference => {
    reader.innerHTML = reference
    return reader.value
  })
}

// Each search below also ends at the end of the text: a thousand opening signs must not start a thousand searches.
export const stripTags = (html = ''): string => html.replace(/<[^>]+(>|$)/g, (tag, end) => (end ? '' : tag))

/**
 * Names, titles and other single lines come as markup, too. This is the text that a person reads, to be drawn as text:
 *
 *     <h2 class="one-line">{{ plainText(goal.getTitle()) }}</h2>
 */
export function plainText(html?: string | null): string {
  const text = (html ?? '')
    .replace(/<!--.*?(?:-->|$)|<(script|style)\b.*?(?:<\/\1>|$)/gis, '')
    .replace(/<(?:br|\/(?:p|div|li|h\d|td|th|tr))\b[^>]*(?:>|$)/gi, ' ')
  return unescapeHTML(stripTags(text))
    .replace(/[ \t\r\n]+/g, ' ')
    .trim()
}

const characters = new Intl.Segmenter()

/** Cuts a plain text behind so many characters as a person counts them: an emoji is one. */
export function cutText(text: string, limit: number): string {
  if (text.length <= limit) return text
  let count = 0
  for (const { index } of characters.segment(text)) if (count++ === limit) return text.slice(0, index) + '...'
  return text
}

/** Members write their pages without "http://". */
export const prepareUrl = (address = ''): string => (address.includes('://') ? address : 'http://' + address)
