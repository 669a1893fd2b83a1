import { inject, reactive, watch } from 'vue'
import { windowKey } from '@/global/visit/entered'
import { screenCloses, visits, whileOpen } from '@/global/visit/while-open'
import { $history, router } from '@/global/navigation/router'

/** The name of the item that a page is about, if the title bar has no title. Texts by members have headings, too. */
export const findHeading = (page?: Element | null): Element | null | undefined =>
  page?.querySelector(':is(h1, h2):not(.rich-text *, .empty *)')

/** Without a number that stands behind it. */
export function readHeading(heading?: Element | null): string {
  const texts = Array.from(heading?.childNodes ?? []).filter(node => node instanceof Text)
  return texts
    .map(text => text.data)
    .join('')
    .trim()
}

/**
 * Answers the title of the screen to which going back leads, and whether this is a first screen to which the member came
 * from there and not by a menu. Remembers the title of this one for the next. What lies over a screen is none.
 */
export function useWayBack(getTitle: () => string) {
  const way = reactive({ title: '', isLater: false })
  if (inject(windowKey, undefined)) return way
  const [visit] = visits.value
  // Also while the page stays and its tabs change.
  const read = ([open]: number[]) => {
    if (open !== visit) return
    const { history } = router.currentRoute.value.meta
    way.title = $history.getPrevTitle()
    way.isLater = !!history && !!history.isRoot && $history.hasPrev()
  }
  watch(visits, read, { immediate: true })
  whileOpen(() => screenCloses.add(() => $history.setShownTitle(getTitle())))
  return way
}
