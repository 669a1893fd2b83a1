import dayjs from 'dayjs'
import { BaseController } from '@/global/base/base-controller'
import { pickDate } from '@/global/dialog/date-picker'
import { $modal } from '@/global/dialog/modal'
import type { Reply } from '@/global/request/reply'
import { t } from '@/global/language/language'
import { formatForSite, getTooEarlyError, type SiteFormat } from '../model/deadline'
import { type Draft, useDraft } from '@/global/visit/draft'

export const DAY_MISSING = 'Please give this task a due date.'

/** A new task that is being written in the sheet on the goal's screen. */
export class NewTask extends BaseController {
  draft: Draft<{ sTitle: string; sDeadline: string; iGoalId: string }>

  constructor(
    iGoalId: string,
    private readonly onSaved: (reply: Reply) => void,
    /** The format in which the due date is sent. */
    private readonly siteFormat: SiteFormat = 'MM/DD/YYYY',
  ) {
    super()
    // Earlier versions of the app have stored drafts with this key, and the date in this format. `formatForSite` leaves
    // such a date as it is.
    this.draft = useDraft(`new task ${iGoalId} ${siteFormat}`, { sTitle: '', sDeadline: '', iGoalId })
  }

  async pickDeadline(title = t('Due date')): Promise<void> {
    const { entered } = this.draft
    const today = dayjs().format('YYYY-MM-DD')
    const picked = await pickDate({ value: entered.sDeadline, title, min: today })
    if (picked) entered.sDeadline = picked
  }

  /** Shows an alert if the due date is missing or past. Otherwise sends the task, and returns true once it's saved. */
  async save(): Promise<boolean> {
    const { sDeadline } = this.draft.entered
    const fault = sDeadline ? getTooEarlyError(sDeadline) : DAY_MISSING
    if (fault) {
      void $modal.alert(t(fault))
      return false
    }
    const options = { evenIfPending: true, failText: 'Cannot create task.', onSuccess: this.onSaved } as const
    return this.draft.send(task => {
      const body = { ...task, sDeadline: formatForSite(task.sDeadline, this.siteFormat) }
      return this.send('goal/taskAdd', body, options)
    })
  }
}
