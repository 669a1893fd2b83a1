import type { LoaderSettings } from '@/global/base/load/loader'
import { goToPage } from '@/global/navigation/navigation'
import { $history } from '@/global/navigation/router'

/** One screen has just led to the other. */
let isSecond = false

/**
 * The site has one type for articles and quotes, so a link may take one for the other. When it refuses the id, the screen
 * of the other kind takes this one's place, once:
 *
 *     new Loader('goal/insightItem', { iInsightId }, { take, ...orElse('#/app/goal/clipboard/' + iInsightId) })
 */
export function orElse(address: string): Pick<LoaderSettings<any>, 'quiet' | 'refused'> {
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
