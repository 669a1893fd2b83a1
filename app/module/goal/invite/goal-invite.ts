import { keepEntered } from '@/global/visit/entered'
import { User } from '@/module/user/user'
import { Invitation } from './invitation'

/** Invites people to an existing goal. */
export class GoalInvite extends Invitation {
  constructor(iGoalId: string) {
    super(iGoalId)
    keepEntered({
      name: 'invitation',
      // Once the invitations are sent, nothing counts as entered any more.
      read: () => !this.hasInvited && [this.searchData.sSearch, this.names],
      // Restoring the form also takes the text of the last search, and the people's ids.
      store: () => [this.searchData, this.chosen],
      write: ([searchData, chosen]: [object, object[]]) => {
        this.chosen = chosen.map(person => User.from(person))
        Object.assign(this.searchData, searchData)
      },
      isOnItsWay: () => this.isProcessing,
    })
  }

  /** Invites the chosen people, then opens the goal. */
  sendInvite(): Promise<void> {
    return this.submitInvitations('goal/memberInvite', async () => {
      await this.ensureSomebodyChosen()
      return { ...this.toBody(), iGoalId: this.iGoalId }
    })
  }
}
