import { BaseController } from '@/global/base/base-controller'
import type { Id } from '@/global/request/values'
import { onReturnToScreen } from '@/global/visit/while-open'
import { $history } from '@/global/navigation/router'
import type { Reply } from '@/global/request/reply'
import { getNewGoalAddress } from '../model/new-goal-address'
import { isBeingAdopted, trackAdoption } from './pending-adoption'
import type { Plan } from './plan'

/** The screens that ask whether a plan becomes a personal goal or a team's, and which team's. */
const questions = ['choose-plan', 'create-team'] as const
export const toQuestionPath = (question: (typeof questions)[number], iPlanId: Id, iCategoryId: Id) =>
  `/app/goal/goal-adopt-${question}/${iPlanId}/${iCategoryId}`

/** To be called once the questions about a plan are answered, so that going back skips them. */
export function forgetQuestions(iPlanId: Id, iCategoryId: Id): void {
  for (const question of questions) $history.splice(toQuestionPath(question, iPlanId, iCategoryId))
}

/** The path of the first question about a plan. Undefined if the plan can only become a personal goal. */
function findQuestionPath(plan: Plan, iTeamId?: Id): string | undefined {
  const canBeForTeam = plan.getCategories('group').length > 0
  if (!canBeForTeam) return
  const canBePersonal = plan.getCategories('individual').length > 0
  // Whoever is looking for a plan for a team needn't be asked whether it's for a team.
  const question = canBePersonal && !iTeamId ? 'choose-plan' : 'create-team'
  const path = toQuestionPath(question, plan.getId(), plan.getNewTeamCategory())
  return iTeamId ? `${path}?team=${iTeamId}` : path
}

/** Creates goals from plans. All cards of a screen share one instance, so that two quick taps don't create two goals. */
export class Adoption extends BaseController {
  /**
   * With `isAlwaysPersonal`, even a plan for teams becomes a personal goal. `iTeamId` is the team for which the member is
   * looking for a plan.
   */
  constructor(
    private readonly isAlwaysPersonal = false,
    private readonly iTeamId?: Id,
  ) {
    super()
    onReturnToScreen(() => (this.isProcessing = false))
  }

  /**
   * Returns true if the member is looking for a plan for a team, but this one can only become a personal goal. Then its
   * button says so.
   */
  canOnlyBePersonal(plan: Plan): boolean {
    return !!this.iTeamId && !findQuestionPath(plan, this.iTeamId)
  }

  /** Whether the buttons that adopt this plan are disabled. */
  isBusy(iPlanId: Id): boolean {
    return this.isProcessing || isBeingAdopted(iPlanId)
  }

  /** Creates a personal goal from the plan and opens it. If a team could have the plan, opens a question instead. */
  async adoptPlan(plan: Plan): Promise<void> {
    const question = this.isAlwaysPersonal ? undefined : findQuestionPath(plan, this.iTeamId)
    if (question) return this.goToPage('#' + question)
    const reply = await this.createPersonalGoal(plan.getId())
    if (reply) this.goToPage(getNewGoalAddress(reply))
  }

  /** Creates a personal goal from a plan. Returns undefined on failure. After success, stays busy until `onReturnToScreen`. */
  async createPersonalGoal(iPlanId: Id, onSuccess?: () => void): Promise<Reply | undefined> {
    // A second tap may come before the button is disabled.
    if (this.isBusy(iPlanId)) return
    const creating = this.send<Reply>('goal/addGoalAdopt', { iId: iPlanId, sType: 'individual' }, { onSuccess })
    const reply = await trackAdoption(iPlanId, creating)
    // Prevents a second tap while the goal opens. `onReturnToScreen` resets it when the member comes back.
    if (reply) this.isProcessing = true
    return reply
  }
}
