import { LONGEST } from './markup'

/** These end by themselves. All else stays open until its closing tag, and most of it is drawn anew in each paragraph. */
const short = new Set('br col dd dt hr img input li p td th tr wbr'.split(' '))

const MOST_WORK = 20_000

/**
 * As much markup as a phone draws at once. A comment may hold thousands of tags that nothing closes: browsers take seconds
 * for them, or give up the page. Behind more than an honest text needs, only the words are left.
 */
export function limitMarkup(html: string): string {
  const open: string[] = []
  let work = 0
  return html.slice(0, LONGEST).replace(/<(\/?)([a-z][a-z\d]*)[^>]*>?/gi, (tag, slash, tagName) => {
    const name = tagName.toLowerCase()
    work += name === 'iframe' ? 500 : 1 + open.length
    const hasManyAttributes = tag.split(/[\s"']/, 1000).length === 1000
    if (work > MOST_WORK || hasManyAttributes) return ''
    if (short.has(name)) return tag
    // No closing tag reaches out of a table. A link also ends where the next one begins.
    const at = open.lastIndexOf(name)
    if (at >= 0 && at >= open.lastIndexOf('table') && (slash || name === 'a')) open.splice(at, 1)
    if (!slash) open.push(name)
    return tag
  })
}
