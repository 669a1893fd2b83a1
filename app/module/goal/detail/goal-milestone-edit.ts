import { BaseController } from '@/global/base/BaseController'
import { Loader } from '@/global/base/Loader'
import { isSet } from '@/global/base/values'
import { t } from '@/global/language/language'
import { $modal } from '@/global/dialog/modal'
import { unescapeHTML } from '@/global/text/markup'
import { countDays, validDeadline } from '../model/deadline'

/** Changes a task. Every field that came with it goes back, also those that this screen doesn't know. */
export class GoalMilestoneEditCtrl extends BaseController {
  readonly loader: Loader
  formData: Record<string, any>

  constructor(iGoalId: string, iMilestoneId: string) {
    super()
    this.formData = { sTitle: '', sDeadline: '', iGoalId, iMilestoneId, year: '', month: '', day: '' }
    this.loader = new Loader(
      'goal/milestoneGet',
      { iGoalId, iMilestoneId },
      {
        cache: false,
        take: task => Object.assign(this.formData, task, { sTitle: unescapeHTML(task.sTitle) }),
        refused: this.backGoal,
      },
    )
  }

  backGoal(): void {
    this.goToPage(`#/app/goal/${this.formData.iGoalId}`)
  }

  async checkTask(): Promise<void> {
    const { formData } = this
    const item = this.loader.reply
    if (!item || this.isProcessing) return
    const { month, day, year } = formData
    if (!String(formData.sTitle ?? '').trim()) return $modal.alert(t('Please input Task Title.'))
    if (!validDeadline([month, day, year].join('/'))) return $modal.alert(t('Please give valid Task Deadline.'))
    formData.sDeadline = [year, month, day].join('-')

    // A task of an adopted plan takes those behind it along.
    const shift = isSet(item.iAdopt) ? countDays(item.sDeadline, formData.sDeadline) : undefined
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
