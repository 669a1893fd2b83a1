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

/** Removes the questions about a plan from the history. Once they are answered, going back should skip them. */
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
  constructor(
    private readonly options: {
      /** Even a plan for teams becomes a personal goal. */
      isAlwaysPersonal?: boolean
      /** The team for which the member is looking for a plan. */
      iTeamId?: Id
    } = {},
  ) {
    super()
    // `createPersonalGoal` leaves this true while the new goal opens.
    onReturnToScreen(() => (this.isProcessing = false))
  }

  /** Whether the member is looking for a plan for a team, but this one can only become a personal goal. */
  isUnsuitableForTeam(plan: Plan): boolean {
    const { iTeamId } = this.options
    return !!iTeamId && !findQuestionPath(plan, iTeamId)
  }

  /** Whether the buttons that adopt this plan are disabled. */
  isBusy(iPlanId: Id): boolean {
    return this.isProcessing || isBeingAdopted(iPlanId)
  }

  /** Creates a personal goal from the plan and opens it. If a team could have the plan, opens a question instead. */
  async adoptPlan(plan: Plan): Promise<void> {
    const { isAlwaysPersonal, iTeamId } = this.options
    const questionPath = isAlwaysPersonal ? undefined : findQuestionPath(plan, iTeamId)
    if (questionPath) return this.goToPage('#' + questionPath)
    const reply = await this.createPersonalGoal(plan.getId())
    if (reply) this.goToPage(getNewGoalAddress(reply))
  }

  /** Creates a personal goal from a plan. Returns undefined on failure. */
  async createPersonalGoal(iPlanId: Id, onSuccess?: () => void): Promise<Reply | undefined> {
    // A second tap may come before the button is disabled.
    if (this.isBusy(iPlanId)) return
    const creating = this.send<Reply>('goal/addGoalAdopt', { iId: iPlanId, sType: 'individual' }, { onSuccess })
    const reply = await trackAdoption(iPlanId, creating)
    // Prevents a second tap while the goal opens. When the member comes back, the buttons are enabled again.
    if (reply) this.isProcessing = true
    return reply
  }
}
