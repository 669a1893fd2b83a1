import type { LoaderSettings } from '@/global/base/load/loader'
import { removeFromBackStack } from '@/global/navigation/leave-deleted'
import { goToPage } from '@/global/navigation/navigation'
import { router } from '@/global/navigation/router'

/** True while the other screen opens. If the site refuses the id there, too, the first screen must not open again. */
let isRedirecting = false

/**
 * Returns loader settings that open another screen in place of this one if the site refuses the id. Articles and quotes
 * have the same type on the site, so a link may open the wrong one of their two screens.
 *
 *     new Loader('goal/insightItem', { id }, { onReply, ...redirectOnRefusal('#/app/goal/clipboard/' + id) })
 */
export function redirectOnRefusal(address: string): Pick<LoaderSettings<any>, 'quiet' | 'onRefusal'> {
  if (isRedirecting) {
    isRedirecting = false
    return {}
  }
  return {
    quiet: true,
    onRefusal() {
      isRedirecting = true
      // Going back would otherwise lead here, and then forward again.
      removeFromBackStack(router.currentRoute.value.path)
      goToPage(address)
    },
  }
}
