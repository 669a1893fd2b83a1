import { BaseController } from '@/global/base/base-controller'
import { Loader } from '@/global/base/load/loader'
import { type Toggle, toggle } from '@/global/base/item/toggle'
import { renewRecords } from '@/global/request/records'
import type { Reply } from '@/global/request/reply'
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
    this.loader = new Loader('goal/milestoneTaskGet', task, { replyNeeds: 'any field', onReply: this.showMembers })
    this.assign = {
      on: 'goal/memberAssign',
      off: 'goal/memberAssign',
      flag: 'is_assigned',
      data: ({ user_id: iUserId }, isOn) => ({ ...task, iUserId, iAssigned: isOn ? 1 : 0 }),
      options: { replyNeeds: 'nothing' },
    }
  }

  private showMembers(reply: Reply): void {
    const members = readList<Assignee>(reply.aMembers)
    this.aMembers = renewRecords(this.aMembers, members, member => member.user_id)
  }

  /** Assigns the task to a member. If the member already has it, the task is taken away from them. */
  async assignMember(member: Assignee): Promise<void> {
    await toggle(member, this.assign)
  }
}
