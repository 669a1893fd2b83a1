import { stripTags } from './markup'

/**
 * Elements that the browser ends even without a closing tag. All others stay open, and many of them, such as `<b>`, are
 * repeated in each paragraph that follows. So elements that are never closed cause the most work.
 */
const autoClosed = new Set('br col dd dt hr img input li p td th tr wbr'.split(' '))

/** The most work that a text may cause. A frame counts as 500, and any other tag as 1 plus the number of elements around it. */
const MOST_WORK = 20_000

/**
 * Cuts markup down to what a phone can draw. A comment may have thousands of tags that are never closed: browsers need
 * seconds for them, or crash. Beyond what a normal text needs, only the words are left.
 */
export function limitMarkupComplexity(html: string): string {
  /** The names of the elements that are open at this point. */
  const open: string[] = []
  let work = 0
  let kept = ''
  /** Everything before this position is already in `kept`, or was left out. */
  let keptUntil = 0
  for (const { 0: tag, 1: slash, 2: tagName, index } of html.matchAll(/<(\/?)([a-z][a-z\d]*)[^>]*>?/gi)) {
    const name = tagName!.toLowerCase()
    work += name === 'iframe' ? 500 : 1 + open.length
    if (work > MOST_WORK) return kept + html.slice(keptUntil, index) + stripTags(html.slice(index))
    // Roughly: there is a space or a quote before and after each value.
    const hasManyAttributes = tag.split(/[\s"']/).length >= 1000
    if (hasManyAttributes) {
      kept += html.slice(keptUntil, index)
      keptUntil = index + tag.length
      continue
    }
    if (autoClosed.has(name)) continue
    // A link also ends where the next one begins.
    const endsElement = slash || name === 'a'
    const last = open.lastIndexOf(name)
    // A tag inside a table ends nothing outside of it.
    const isInReach = last >= open.lastIndexOf('table')
    if (endsElement && last >= 0 && isInReach) open.splice(last, 1)
    if (!slash) open.push(name)
  }
  return kept + html.slice(keptUntil)
}

const LONGEST_EDITABLE_TEXT = 200_000

/** Whether a text is too long or too complex to be edited on a phone. */
export const isTooMuchToEdit = (html: string): boolean =>
  stripTags(html).length > LONGEST_EDITABLE_TEXT || limitMarkupComplexity(html) !== html
