import { BaseController } from '@/global/base/base-controller'
import type { Id } from '@/global/request/values'
import { onReturn } from '@/global/visit/while-open'
import { $history } from '@/global/navigation/router'
import { $http2 } from '@/global/request/http2'
import type { Reply } from '@/global/request/reply'
import { toNewGoal } from '../model/new-goal-address'
import { isBeingAdopted, trackAdoption } from './pending-adoption'
import type { Plan } from './plan'

/** The screens that ask whether a plan becomes a personal goal or a team's, and which team's. */
const questions = ['choose-plan', 'create-team'] as const
export const toQuestion = (question: (typeof questions)[number], iGoalId: Id, iCategoryId: Id) =>
  `/app/goal/goal-adopt-${question}/${iGoalId}/${iCategoryId}`

/** Removes the questions about a plan from the history, to be called once they are answered. */
export function removeQuestions(iGoalId: Id, iCategoryId: Id): void {
  for (const question of questions) $history.splice(toQuestion(question, iGoalId, iCategoryId))
}

/** The address of the first question about a plan. Undefined if the plan can only become a personal goal. */
function findQuestion(plan: Plan, iTeamId?: Id): string | undefined {
  if (!plan.getCategories('group').length) return
  const question = plan.getCategories('individual').length && !iTeamId ? 'choose-plan' : 'create-team'
  const address = toQuestion(question, plan.getId(), plan.getTeamCategory())
  return iTeamId ? `${address}?team=${iTeamId}` : address
}

/** Creates goals from plans. All cards of a screen share one instance, so that two quick taps don't create two goals. */
export class Adoption extends BaseController {
  /**
   * `isOwn`: every plan becomes a personal goal, even a plan for teams. `iTeamId`: the team for which the member is
   * looking for a plan.
   */
  constructor(
    private readonly isOwn = false,
    private readonly iTeamId?: Id,
  ) {
    super()
    onReturn(() => (this.isProcessing = false))
  }

  /**
   * Returns true if the member is looking for a plan for a team, but this one can only become a personal goal. Then its
   * button says so.
   */
  canOnlyBePersonal(plan: Plan): boolean {
    return !!this.iTeamId && !findQuestion(plan, this.iTeamId)
  }

  /** Whether the buttons that adopt this plan are disabled. */
  isBusy(iPlanId: Id): boolean {
    return this.isProcessing || isBeingAdopted(iPlanId)
  }

  async adoptPlan(plan: Plan): Promise<void> {
    const question = this.isOwn ? undefined : findQuestion(plan, this.iTeamId)
    if (question) return this.goToPage('#' + question)
    const reply = await this.adopt(plan.getId())
    if (reply) this.goToPage(toNewGoal(reply))
  }

  /** Creates a personal goal from a plan. Returns the site's reply, or undefined if that has failed. */
  async adopt(iId: Id, whenDone?: () => void): Promise<Reply | undefined> {
    const api = 'goal/addGoalAdopt'
    const via = (data: object) => trackAdoption(iId, $http2.post(api, data))
    const reply = await this.send<Reply>(api, { iId, sType: 'individual' }, { via, whenDone })
    // Prevents a second tap while the goal opens. `onReturn` resets it when the member comes back.
    if (reply) this.isProcessing = true
    return reply
  }
}
