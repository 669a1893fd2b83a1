import { BaseController } from '@/global/base/base-controller'
import { Loader } from '@/global/base/load/loader'
import { type Toggle, toggle } from '@/global/base/item/toggle'
import { renewRecords } from '@/global/request/records'
import { type Flag, type Id, readList } from '@/global/request/values'

interface Assignee {
  user_id: Id
  user_title: string
  is_assigned: Flag
}

/** Assigns a task to members of a team. */
export class AssignTask extends BaseController {
  aMembers: Assignee[] = []
  readonly loader: Loader
  private readonly assign: Toggle<Assignee>

  constructor(iGoalId: string, iMilestoneId: string) {
    super()
    const task = { iGoalId, iMilestoneId }
    this.loader = new Loader('goal/milestoneTaskGet', task, {
      replyNeeds: 'any field',
      onReply: reply =>
        (this.aMembers = renewRecords(this.aMembers, readList<Assignee>(reply.aMembers), row => row.user_id)),
    })
    this.assign = {
      on: 'goal/memberAssign',
      off: 'goal/memberAssign',
      flag: 'is_assigned',
      data: ({ user_id: iUserId }, isOn) => ({ ...task, iUserId, iAssigned: isOn ? 1 : 0 }),
      options: { replyNeeds: 'nothing' },
    }
  }

  /** Assigns the task to a member. If the member already has it, the task is taken away from them. */
  async assignMember(member: Assignee): Promise<void> {
    await toggle(member, this.assign)
  }
}
