import { BaseController } from '@/global/base/BaseController'

/** The quick way to a new goal: a title is enough. What was typed stays when the box is put away. */
export class NewGoalCtrl extends BaseController {
  formData = { sTitle: '', iPersonalCategoryId: '' }

  /** Leads to the new goal. */
  async onSave(): Promise<boolean> {
    const { sTitle } = this.formData
    const reply = await this.send('goal/addGoal', { ...this.formData })
    if (!reply) return false
    // The box takes a moment to close, and the next goal may be half written by then.
    if (this.formData.sTitle === sTitle) this.formData.sTitle = ''
    this.goToPage(`#/app/goal/${reply.goal_id}/1`)
    return true
  }
}
