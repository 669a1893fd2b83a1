import { BaseController } from '@/global/base/base-controller'
import type { Id } from '@/global/request/values'
import { onReturn } from '@/global/visit/while-open'
import { $history } from '@/global/navigation/router'
import type { Reply } from '@/global/request/reply'
import { toNewGoal } from '../model/new-goal-address'
import type { Plan } from './plan'

/** The screens that ask whose goal a plan becomes: a member's own or a team's, and which team's. */
const questions = ['choose-plan', 'create-team'] as const
export const toQuestion = (question: (typeof questions)[number], iGoalId: Id, iCategoryId: Id) =>
  `/app/goal/goal-adopt-${question}/${iGoalId}/${iCategoryId}`

/** Takes the questions out of the way back once they are answered. */
export function leaveQuestions(iGoalId: Id, iCategoryId: Id): void {
  for (const question of questions) $history.splice(toQuestion(question, iGoalId, iCategoryId))
}

function findQuestion(plan: Plan, iTeamId?: Id): string | undefined {
  if (!plan.getCategories('group').length) return
  const question = plan.getCategories('individual').length && !iTeamId ? 'choose-plan' : 'create-team'
  const address = toQuestion(question, plan.getId(), plan.getTeamCategory())
  return iTeamId ? `${address}?team=${iTeamId}` : address
}

/** Makes goals of plans. All cards of a screen share one, so that two quick taps don't make two goals. */
export class Adoption extends BaseController {
  /**
   * `isOwn`: every plan becomes the member's own goal, also one for teams. `iTeamId`: the team for which the member is
   * looking for a plan.
   */
  constructor(
    private readonly isOwn = false,
    private readonly iTeamId?: Id,
  ) {
    super()
    onReturn(() => (this.isProcessing = false))
  }

  /** The member is looking for a team's goal, but this plan can only become their own: its button says so. */
  isOnlyOwn(plan: Plan): boolean {
    return !!this.iTeamId && !findQuestion(plan, this.iTeamId)
  }

  async adoptPlan(plan: Plan): Promise<void> {
    const question = this.isOwn ? undefined : findQuestion(plan, this.iTeamId)
    if (question) return this.goToPage('#' + question)
    const reply = await this.adopt(plan.getId())
    if (reply) this.goToPage(toNewGoal(reply))
  }

  async adopt(iId: Id, whenDone?: () => void): Promise<Reply | undefined> {
    const reply = await this.send<Reply>('goal/addGoalAdopt', { iId, sType: 'individual' }, { whenDone })
    // No second tap while the goal opens. On the way back, another plan may follow.
    if (reply) this.isProcessing = true
    return reply
  }
}
