import { stripTags } from './markup'

/**
 * These end by themselves. All else stays open until its closing tag, and most of it is drawn anew in each paragraph.
 */
const short = new Set('br col dd dt hr img input li p td th tr wbr'.split(' '))

const MOST_WORK = 20_000
const MOST_WORDS = 200_000

/**
 * As much markup as a phone draws at once. A comment may hold thousands of tags that nothing closes: browsers take
 * seconds for them, or give up the page. Behind more than an honest text needs, only the words are left.
 */
export function limitMarkup(html: string): string {
  const open: string[] = []
  let work = 0
  let kept = ''
  let end = 0
  for (const { 0: tag, 1: slash, 2: tagName, index } of html.matchAll(/<(\/?)([a-z][a-z\d]*)[^>]*>?/gi)) {
    const name = tagName!.toLowerCase()
    work += name === 'iframe' ? 500 : 1 + open.length
    if (work > MOST_WORK) return kept + html.slice(end, index) + stripTags(html.slice(index))
    const hasManyAttributes = tag.split(/[\s"']/, 1000).length === 1000
    if (hasManyAttributes) {
      kept += html.slice(end, index)
      end = index + tag.length
    }
    if (hasManyAttributes || short.has(name)) continue
    // No closing tag reaches out of a table. A link also ends where the next one begins.
    const at = open.lastIndexOf(name)
    if (at >= 0 && at >= open.lastIndexOf('table') && (slash || name === 'a')) open.splice(at, 1)
    if (!slash) open.push(name)
  }
  return kept + html.slice(end)
}

/** More than a phone can hold in a box and follow while somebody types. */
export const isTooLong = (html: string): boolean => stripTags(html).length > MOST_WORDS || limitMarkup(html) !== html
