import { BaseController } from '@/global/base/base-controller'
import type { Reply } from '@/global/request/reply'
import { toNewGoal } from '../model/new-goal-address'
import { findDraft } from '@/global/visit/draft'

/** The quick way to a new goal: a title is enough. What was typed stays until the site has it. */
export class NewGoal extends BaseController {
  draft = findDraft('new goal', { sTitle: '', iPersonalCategoryId: '' })

  constructor(private readonly onSaved: () => unknown) {
    super()
  }

  /** Leads to the new goal. */
  onSave(): Promise<boolean> {
    const whenDone = (reply: Reply) => {
      void this.onSaved()
      // The member may be writing the next one already.
      if (this.draft.isEmpty) this.goToPage(toNewGoal(reply))
    }
    return this.draft.send(goal => this.send('goal/addGoal', goal, { anew: true, whenDone }))
  }
}
