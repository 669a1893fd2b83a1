import type { LoaderSettings } from '@/global/base/load/loader'
import { goToPage } from '@/global/navigation/navigation'
import { $history } from '@/global/navigation/router'

/** The screen that opens now was opened by a refusal, so it must not lead back. */
// eslint-disable-next-line no-restricted-syntax -- for the next screen only
let isSecond = false

/**
 * The site has one type for articles and quotes, so a link may lead to the wrong screen. When the site refuses the id, the
 * other screen takes this one's place, once:
 *
 *     new Loader('goal/insightItem', { iInsightId }, { take, ...ifRefusedOpen('#/app/goal/clipboard/' + iInsightId) })
 */
export function ifRefusedOpen(address: string): Pick<LoaderSettings<any>, 'quiet' | 'refused'> {
  const isLast = isSecond
  isSecond = false
  if (isLast) return {}
  return {
    quiet: true,
    refused() {
      isSecond = true
      $history.splice()
      goToPage(address)
    },
  }
}
