import { $modal } from '@/global/dialog/modal'
import { t } from '@/global/language/language'
import type { Id } from '@/global/request/values'
import type { Reply } from '@/global/request/reply'
import { $globalData } from '@/global/session/global-data'
import { visits } from '@/global/visit/while-open'

const toAdoptionKey = (iPlanId: Id) => `adoption of plan ${iPlanId}`

/** Whether the site hasn't yet answered the request that adopts this plan. It may have been sent from another screen. */
export const isBeingAdopted = (iPlanId: Id): boolean => !!$globalData.get(toAdoptionKey(iPlanId))

/**
 * Until `adopting` has ended, no screen offers to adopt the plan again. Otherwise there could be a second goal.
 * A member who has opened another screen in the meantime is told once the goal exists. `adopting` resolves to undefined
 * if that has failed.
 */
export async function trackAdoption<T extends Reply | undefined>(iPlanId: Id, adopting: Promise<T>): Promise<T> {
  const startVisit = visits.value[0]
  const key = toAdoptionKey(iPlanId)
  $globalData.set(key, adopting)
  const hasLeft = () => visits.value[0] !== startVisit
  try {
    const reply = await adopting
    if (reply && hasLeft()) void $modal.toast(t('Your goal has been created.'))
    return reply
  } finally {
    $globalData.set(key, undefined)
  }
}
