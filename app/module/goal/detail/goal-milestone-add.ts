import dayjs from 'dayjs'
import { BaseController } from '@/global/base/BaseController'
import { pickDate } from '@/global/dialog/date-picker'
import type { Reply } from '@/global/request/reply'
import { t } from '@/global/language/language'
import { $modal } from '@/global/dialog/modal'
import { $globalData } from '@/global/session/global-data'
import { findPastDay } from '../model/deadline'

/** A new task: the quick sheet over a goal and the screen of its own share it. */
export class GoalMilestoneAddCtrl extends BaseController {
  formData: { sTitle: string; sDeadline: string; iGoalId: string }

  constructor(
    iGoalId: string,
    private readonly onSaved: (reply: Reply) => void,
    private readonly dateFormat = 'MM/DD/YYYY',
  ) {
    super()
    // It stays until the site has it, wherever the member goes.
    this.formData = $globalData.share(`new task ${iGoalId} ${dateFormat}`, { sTitle: '', sDeadline: '', iGoalId })
  }

  async pickDeadline(title = t('Due date')): Promise<void> {
    const { sDeadline: value } = this.formData
    const min = dayjs().format('YYYY-01-01')
    this.formData.sDeadline = (await pickDate({ value, title, min, format: this.dateFormat })) ?? value
  }

  /** Answers whether the site has the task. A missing day is asked for on the way. */
  async checkTask(): Promise<boolean> {
    const { formData } = this
    if (this.isProcessing) return false
    if (!formData.sTitle.trim()) return this.refuse(t('Please input Task Title.'))
    if (!formData.sDeadline) await this.pickDeadline(t('Please give this task a due date.'))
    if (!formData.sDeadline) return false
    const past = findPastDay(formData.sDeadline)
    if (past) return this.refuse(past)

    const sent = { ...formData }
    // A slow answer leaves the next task alone, which may be half written by then.
    const keep = () => void (formData.sTitle === sent.sTitle && Object.assign(formData, { sTitle: '', sDeadline: '' }))
    const reply = await this.send('goal/taskAdd', sent, { failText: t('Cannot create task.'), keep })
    if (!reply) return false
    this.onSaved(reply)
    return true
  }

  private refuse(text: string): false {
    void $modal.alert(text)
    return false
  }
}
