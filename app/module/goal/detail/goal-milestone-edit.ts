import { BaseController } from '@/global/base/BaseController'
import { t } from '@/global/language/language'
import { $modal } from '@/global/dialog/modal'
import { unescapeHTML } from '@/global/text/markup'
import { countDays, validDeadline } from '../model/deadline'

/** Changes a task. Every field that came with it goes back, also those that this screen doesn't know. */
export class GoalMilestoneEditCtrl extends BaseController {
  /** The task as it was loaded. */
  item?: Record<string, any>
  formData: Record<string, any>

  constructor(iGoalId: string, iMilestoneId: string) {
    super()
    this.formData = { sTitle: '', sDeadline: '', iGoalId, iMilestoneId, year: '', month: '', day: '' }
    void this.loadMilestone()
  }

  async loadMilestone(): Promise<void> {
    const { iGoalId, iMilestoneId } = this.formData
    const options = { method: 'get', cache: false } as const
    this.item = await this.send('goal/milestoneGet', { iGoalId, iMilestoneId }, options)
    if (this.item) Object.assign(this.formData, this.item, { sTitle: unescapeHTML(this.item.sTitle) })
    else if (!this.closed) this.backGoal()
  }

  backGoal(): void {
    this.goToPage(`#/app/goal/${this.formData.iGoalId}`)
  }

  async checkTask(): Promise<void> {
    const { item, formData } = this
    if (!item || this.isProcessing) return
    const { month, day, year } = formData
    if (!String(formData.sTitle ?? '').trim()) return $modal.alert(t('Please input Task Title.'))
    if (!validDeadline([month, day, year].join('/'))) return $modal.alert(t('Please give valid Task Deadline.'))
    formData.sDeadline = [year, month, day].join('-')

    // A task of an adopted plan takes those behind it along.
    const shift = Number(item.iAdopt) ? countDays(item.sDeadline, formData.sDeadline) : undefined
    if (shift !== undefined) {
      if (shift <= 0) {
        const loaded = [item.month, item.day, item.year].join('-')
        return $modal.alert(`${t('Please set deadline larger than')} ${loaded}`)
      }
      Object.assign(formData, { iDateAdd: shift, sDateAdd: shift * 1000 })
    }
    if (await this.send('goal/taskEdit', formData, { failText: t('Cannot create task.') })) this.backGoal()
  }
}
