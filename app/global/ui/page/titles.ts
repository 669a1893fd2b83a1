import { inject, reactive, watch } from 'vue'
import { phrases } from '@/global/language/language'
import { windowKey } from '@/global/visit/entered'
import { getOpenVisit, screenCloses, visits, whileScreenOpen } from '@/global/visit/while-open'
import { $history, getScreenKey, router } from '@/global/navigation/router'

/**
 * Finds the first heading of a page, such as the name of the item on an item's page. Headings in texts by members don't
 * count.
 */
export const findPageHeading = (page?: Element | null): Element | null | undefined =>
  page?.querySelector(':is(h1, h2):not(.rich-text *, .empty *)')

/** Returns the heading's own text, without child elements such as a number behind it. */
export function readOwnText(heading?: Element | null): string {
  const texts = Array.from(heading?.childNodes ?? [], node => (node instanceof Text ? node.data : ''))
  return texts.join('').trim()
}

/**
 * Returns what the back button of a screen needs:
 * - `title`: the title of the previous screen. It's empty in a window over a screen, and if the previous screen is another
 *   tab of the same page. Its title would repeat the item's name, or the old name after the member has renamed the item.
 * - `replacesMenu`: true if the left menu leads to this screen, but the member has come here by a link, and can go back.
 *
 * When the screen closes, its own title is stored for the back button of the next screen.
 */
export function useBackButton(getTitleForNextScreen: () => string) {
  const back = reactive({ title: '', replacesMenu: false })
  const isInWindow = !!inject(windowKey, undefined)
  if (isInWindow) return back
  const ownVisit = getOpenVisit()
  // Runs again when the member switches tabs: the page stays open, but the previous screen may have changed.
  const updateBackButton = () => {
    if (getOpenVisit() !== ownVisit) return
    const { isRoot: isInMenu } = router.currentRoute.value.meta.history || {}
    const previous = router.resolve($history.getPrev().path)
    const isOtherTab = getScreenKey(previous) === getScreenKey(router.currentRoute.value)
    back.title = isOtherTab ? '' : $history.getPrevTitle()
    back.replacesMenu = !!isInMenu && $history.hasPrev()
  }
  watch([visits, phrases], updateBackButton, { immediate: true })
  whileScreenOpen(() => screenCloses.add(() => $history.setShownTitle(getTitleForNextScreen())))
  return back
}
