import { Loader } from '@/global/base/load/loader'
import { renewRecords } from '@/global/request/records'
import type { Reply } from '@/global/request/reply'
import { type Id, readList } from '@/global/request/values'
import { User } from '@/module/user/user'
import { Goal } from '../model/goal'
import { toggleSharing } from './toggle-sharing'

/** One of the member's own goals, which a partner sees if it's `checked`. */
class OwnGoal extends Goal {
  declare iPartnerId?: Id

  /** Contains the partner. Otherwise a goal that is just being shared would also be shown as shared with others. */
  override cacheKey(): string {
    return `${super.cacheKey()} ${this.iPartnerId}`
  }
}

/** The goals that the member and one partner share with each other. */
export class UserPartner extends Loader {
  user = User.from({})
  goalViewerShared: OwnGoal[] = []
  /** The partner's goals that the member sees. */
  goalSharedWithViewer: Goal[] = []

  constructor(iUserId: string) {
    super(
      'goal/successPartnerGoal',
      { iUserId },
      {
        replyNeeds: 'user',
        failText: 'Cannot load data from server',
        onReply: reply => this.showSharedGoals(reply),
      },
    )
  }

  private showSharedGoals(reply: Reply): void {
    this.user = User.from(reply.user)
    const iPartnerId = this.user.getId()
    const shared = readList(reply.goalViewerShared).map(goal => OwnGoal.from(goal, { iPartnerId }))
    // The member may just have tapped the switch of a goal, so its record is updated and not replaced.
    this.goalViewerShared = renewRecords(this.goalViewerShared, shared, goal => goal.getId())
    this.goalSharedWithViewer = readList(reply.goalSharedWithViewer).map(goal => Goal.from(goal))
  }

  /** Shares a goal with the partner, or stops sharing it. */
  async onCheckToggle(goalToShare: Goal): Promise<void> {
    const between = { iGoalId: goalToShare.getId(), iUserId: this.user.getId() }
    await toggleSharing(goalToShare, between)
  }
}
