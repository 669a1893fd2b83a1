import { inject, reactive, watch } from 'vue'
import { windowKey } from '@/global/visit/entered'
import { screenCloses, visits, whileOpen } from '@/global/visit/while-open'
import { $history, router } from '@/global/navigation/router'

/**
 * Finds the first heading of a page, such as the name of the item on an item's page. Headings in texts by members don't
 * count.
 */
export const findHeading = (page?: Element | null): Element | null | undefined =>
  page?.querySelector(':is(h1, h2):not(.rich-text *, .empty *)')

/** Returns the heading's own text, without child elements such as a number behind it. */
export function readHeading(heading?: Element | null): string {
  const texts = Array.from(heading?.childNodes ?? []).filter(node => node instanceof Text)
  return texts
    .map(text => text.data)
    .join('')
    .trim()
}

/**
 * Returns the title of the previous screen, for the back button. When this screen closes, its own title is stored for
 * the next one. `isRootWithWayBack` is true if the left menu leads to this screen, but the member has come here by a
 * link, and can go back. In a window over a screen, the title is empty, and nothing is stored.
 */
export function usePrevTitle(getTitle: () => string) {
  const way = reactive({ title: '', isRootWithWayBack: false })
  if (inject(windowKey, undefined)) return way
  const [visit] = visits.value
  // Runs again when the member switches tabs, because the page then stays, but may have another previous screen.
  const update = ([open]: number[]) => {
    if (open !== visit) return
    const { history } = router.currentRoute.value.meta
    way.title = $history.getPrevTitle()
    way.isRootWithWayBack = !!history && !!history.isRoot && $history.hasPrev()
  }
  watch(visits, update, { immediate: true })
  whileOpen(() => screenCloses.add(() => $history.setShownTitle(getTitle())))
  return way
}
