import { inject, ref, watch } from 'vue'
import { windowKey } from '@/global/visit/entered'
import { screenCloses, visits, whileOpen } from '@/global/visit/while-open'
import { $history } from '@/global/navigation/router'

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
 * Answers the title of the screen to which going back leads, and remembers that of this one for the next. What lies over
 * a screen is none.
 */
export function useBackTitle(getTitle: () => string) {
  const backTitle = ref('')
  if (inject(windowKey, undefined)) return backTitle
  const [visit] = visits.value
  // Also while the page stays and its tabs change.
  const read = ([open]: number[]) => void (open === visit && (backTitle.value = $history.getPrevTitle()))
  watch(visits, read, { immediate: true })
  whileOpen(() => screenCloses.add(() => $history.nameVisit(getTitle())))
  return backTitle
}
