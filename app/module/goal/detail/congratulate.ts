import type { BaseController } from '@/global/base/base-controller'
import { isSet } from '@/global/request/values'
import { openModal } from '@/global/dialog/overlay'
import { $viewer } from '@/global/session/viewer'
import type { Goal } from '../model/goal'

/** Congratulates the owner of a goal on completing its last task. Opens the form for a new goal if they want one. */
export async function congratulate(
  screen: BaseController,
  { is_owner, sType, iTeamId }: Pick<Goal, 'is_owner' | 'sType' | 'iTeamId'>,
): Promise<void> {
  if (screen.closed || !isSet(is_owner)) return
  const name = $viewer.firstName()
  if (await openModal(() => import('./goal-completed.vue'), { name }, 'popup'))
    screen.goToPage(sType === 'individual' ? '#/app/goal/add/individual' : `#/app/goal/add/team/${iTeamId}`)
}
