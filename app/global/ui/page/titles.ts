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
 * Returns what the back button needs: the `title` of the previous screen, and `isRootWithWayBack`, which is true if the
 * left menu leads to this screen, but the member has come here by a link, and can go back. When this screen closes, its own
 * title is stored for the back button of the next one. In a window over a screen, the title is empty, and nothing is stored.
 */
export function useBackButton(getOwnTitle: () => string) {
  const back = reactive({ title: '', isRootWithWayBack: false })
  if (inject(windowKey, undefined)) return back
  const [visit] = visits.value
  // Runs again when the member switches tabs, because the page then stays, but may have another previous screen.
  const updateIfOpen = ([open]: number[]) => {
    if (open !== visit) return
    const { history } = router.currentRoute.value.meta
    back.title = $history.getPrevTitle()
    back.isRootWithWayBack = !!history && !!history.isRoot && $history.hasPrev()
  }
  watch(visits, updateIfOpen, { immediate: true })
  whileOpen(() => screenCloses.add(() => $history.setShownTitle(getOwnTitle())))
  return back
}
