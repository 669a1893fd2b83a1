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
 * Returns the title of the previous screen. `isRootWithWayBack` is true on a screen that belongs to a menu if the member
 * has come there in another way, such as by a link. When this screen closes, its own title is stored for the next one. In
 * a window over a screen, this does nothing.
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
