import dayjs from 'dayjs'
import { BaseController } from '@/global/base/base-controller'
import { pickDate } from '@/global/dialog/date-picker'
import { Cancelled, Refusal, type Reply } from '@/global/request/reply'
import { t } from '@/global/language/language'
import { findPastDay } from '../model/deadline'
import { type Draft, findDraft } from '@/global/visit/draft'

/** A new task, written in the quick sheet on a goal or on a screen of its own. */
export class AddMilestone extends BaseController {
  draft: Draft<{ sTitle: string; sDeadline: string; iGoalId: string }>

  constructor(
    iGoalId: string,
    private readonly onSaved: (reply: Reply) => void,
    private readonly dateFormat = 'MM/DD/YYYY',
  ) {
    super()
    this.draft = findDraft(`new task ${iGoalId} ${dateFormat}`, { sTitle: '', sDeadline: '', iGoalId })
  }

  async pickDeadline(title = t('Due date')): Promise<void> {
    const { held } = this.draft
    const { sDeadline: value } = held
    const min = dayjs().format('YYYY-MM-DD')
    held.sDeadline = (await pickDate({ value, title, min, format: this.dateFormat })) ?? value
  }

  /** Answers whether the site has saved the task. Asks for the due day if there is none. */
  async checkTask(): Promise<boolean> {
    const { held } = this.draft
    const complete = async () => {
      if (!held.sTitle.trim()) throw new Refusal(t('Please input Task Title.'))
      if (!held.sDeadline) await this.pickDeadline(t('Please give this task a due date.'))
      if (!held.sDeadline) throw new Cancelled()
      const past = findPastDay(held.sDeadline)
      if (past) throw new Refusal(past)
    }
    const [data, options] = this.draft.request(complete)
    const reply = await this.send('goal/taskAdd', data, { failText: 'Cannot create task.', ...options })
    if (reply) this.onSaved(reply)
    return !!reply
  }
}
