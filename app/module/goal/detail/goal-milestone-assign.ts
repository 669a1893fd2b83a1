import { BaseController } from '@/global/base/BaseController'
import type { Flag, Id } from '@/global/base/Model'
import { t } from '@/global/language/language'

interface Assignee {
  user_id: Id
  user_title: string
  is_assigned: Flag
  /** What the site knows, while the mark may be ahead of it. */
  saved?: 0 | 1
}

/** Who of a team takes on a task. */
export class GoalMilestoneAssignCtrl extends BaseController {
  aMembers: Assignee[] = []
  dataReady = false
  private readonly formData: { iGoalId: string; iMilestoneId: string }

  constructor(iGoalId: string, iMilestoneId: string) {
    super()
    this.formData = { iGoalId, iMilestoneId }
    void this.loadMilestone()
  }

  async loadMilestone(): Promise<void> {
    const reply = await this.send('goal/milestoneTaskGet', this.formData, { method: 'get' })
    if (reply) Object.assign(this, { aMembers: reply.aMembers ?? [], dataReady: true })
    else this.goBack()
  }

  /** The mark follows the finger: every tap is sent, and one that fails is taken back. */
  async assignMember(member: Assignee): Promise<void> {
    const iAssigned = Number(member.is_assigned) ? 0 : 1
    member.saved ??= iAssigned ? 0 : 1
    member.is_assigned = iAssigned
    const undo = () => {
      if (member.is_assigned === iAssigned) member.is_assigned = member.saved
    }
    const data = { ...this.formData, iUserId: member.user_id, iAssigned }
    const options = { busy: false, undo, failText: t('Cannot load data from server.') } as const
    if (await this.send('goal/memberAssign', data, options)) member.saved = iAssigned
  }
}
