import { BaseController } from '@/global/base/base-controller'
import { toNewGoal } from '../model/new-goal-address'
import { findDraft } from '@/global/visit/draft'

/** The quick way to a new goal: a title is enough. What was typed stays until the site has it. */
export class NewGoal extends BaseController {
  draft = findDraft('new goal', { sTitle: '', iPersonalCategoryId: '' })

  /** Leads to the new goal. */
  async onSave(): Promise<boolean> {
    const reply = await this.send('goal/addGoal', ...this.draft.request())
    // The member may be writing the next one already.
    if (reply && this.draft.isEmpty) this.goToPage(toNewGoal(reply))
    return !!reply
  }
}
