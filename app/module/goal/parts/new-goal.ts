import { BaseController } from '@/global/base/BaseController'
import { $globalData } from '@/global/session/global-data'

/** The quick way to a new goal: a title is enough. What was typed stays until the site has it. */
export class NewGoalCtrl extends BaseController {
  formData = $globalData.share('new goal', { sTitle: '', iPersonalCategoryId: '' })

  /** Leads to the new goal. */
  async onSave(): Promise<boolean> {
    const { sTitle } = this.formData
    // A slow answer leaves the next one alone, which may be half written by then.
    const keep = () => void (this.formData.sTitle === sTitle && (this.formData.sTitle = ''))
    const reply = await this.send('goal/addGoal', { ...this.formData }, { keep })
    if (!reply) return false
    this.goToPage(`#/app/goal/${reply.goal_id}/1`)
    return true
  }
}
