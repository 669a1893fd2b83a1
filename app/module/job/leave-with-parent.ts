import { itemDeleted } from '@/global/base/item/item-events'
import type { Model } from '@/global/base/item/model'
import { removeFromBackStack } from '@/global/navigation/leave-deleted'
import { router } from '@/global/navigation/router'
import { isSameItem } from '@/global/request/values'
import { onDestroyed } from '@/global/visit/while-open'

/**
 * Removes the screen from the back stack when the member deletes its parent. The site deletes the jobs of a company, and the
 * applications for a job, along with it.
 */
export function leaveWithParent(getParent: () => Model): void {
  const { path } = router.currentRoute.value
  onDestroyed(itemDeleted.add(deleted => isSameItem(deleted, getParent()) && removeFromBackStack(path)))
}
