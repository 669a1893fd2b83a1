import dayjs from 'dayjs'
import { BaseController } from '@/global/base/base-controller'
import { pickDate } from '@/global/dialog/date-picker'
import { Cancelled, Refusal, type Reply } from '@/global/request/reply'
import { t } from '@/global/language/language'
import type { SendOptions } from '@/global/request/send'
import { findPastDay } from '../model/deadline'
import { type Draft, sendDraft, shareDraft } from '../quick-add/quick-draft'

/** A new task, written in the quick sheet on a goal or on a screen of its own. */
export class AddMilestone extends BaseController {
  formData: Draft<{ sTitle: string; sDeadline: string; iGoalId: string }>

  constructor(
    iGoalId: string,
    private readonly onSaved: (reply: Reply) => void,
    private readonly dateFormat = 'MM/DD/YYYY',
  ) {
    super()
    this.formData = shareDraft(`new task ${iGoalId} ${dateFormat}`, { sTitle: '', sDeadline: '', iGoalId })
  }

  async pickDeadline(title = t('Due date')): Promise<void> {
    const { sDeadline: value } = this.formData
    const min = dayjs().format('YYYY-MM-DD')
    this.formData.sDeadline = (await pickDate({ value, title, min, format: this.dateFormat })) ?? value
  }

  /** Answers whether the site has saved the task. Asks for the due day if there is none. */
  async checkTask(): Promise<boolean> {
    const { formData } = this
    const complete = async () => {
      if (!formData.sTitle.trim()) throw new Refusal(t('Please input Task Title.'))
      if (!formData.sDeadline) await this.pickDeadline(t('Please give this task a due date.'))
      const { sTitle, sDeadline, iGoalId } = formData
      if (!sDeadline) throw new Cancelled()
      const past = findPastDay(sDeadline)
      if (past) throw new Refusal(past)
      return { sTitle, sDeadline, iGoalId }
    }
    const options: SendOptions = { failText: 'Cannot create task.', ...sendDraft(formData, ['sTitle', 'sDeadline']) }
    const reply = await this.send('goal/taskAdd', complete, options)
    if (reply) this.onSaved(reply)
    return !!reply
  }
}
