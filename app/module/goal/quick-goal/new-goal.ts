import { BaseController } from '@/global/base/base-controller'
import { toNewGoal } from '../model/new-goal-address'
import { sendDraft, shareDraft } from '../quick-add/quick-draft'

/** The quick way to a new goal: a title is enough. What was typed stays until the site has it. */
export class NewGoal extends BaseController {
  formData = shareDraft('new goal', { sTitle: '', iPersonalCategoryId: '' })

  /** Leads to the new goal. */
  async onSave(): Promise<boolean> {
    const { formData } = this
    const { sTitle, iPersonalCategoryId } = formData
    const reply = await this.send('goal/addGoal', { sTitle, iPersonalCategoryId }, sendDraft(formData, ['sTitle']))
    if (!reply) return false
    this.goToPage(toNewGoal(reply))
    return true
  }
}
