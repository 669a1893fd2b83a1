import type { BaseController } from '@/global/base/base-controller'
import { isSet } from '@/global/request/values'
import { openModal } from '@/global/dialog/overlay'
import { $viewer } from '@/global/session/viewer'
import type { Goal } from '../model/goal'

/** For whoever has just completed the last task of their goal. Leads on to the next one, if they like. */
export async function congratulate(
  screen: BaseController,
  { is_owner, sType, iTeamId }: Pick<Goal, 'is_owner' | 'sType' | 'iTeamId'>,
): Promise<void> {
  if (screen.closed || !isSet(is_owner)) return
  const name = $viewer.firstName()
  if (await openModal(() => import('./goal-completed.vue'), { name }, 'popup'))
    screen.goToPage(sType === 'individual' ? '#/app/goal/add/individual' : `#/app/goal/add/team/${iTeamId}`)
}
