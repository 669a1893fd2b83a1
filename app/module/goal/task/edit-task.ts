import type { Values } from '@/global/base/form/form-settings'
import { $modal } from '@/global/dialog/modal'
import { Cancelled } from '@/global/request/reply'
import { isSet } from '@/global/request/values'
import { formatDay } from '@/global/text/dates'
import { toTypedText } from '@/global/text/markup'
import { isEmpty } from '@/global/text/validator'
import { countDays, formatForSite, joinDayParts, validDeadline } from '../model/deadline'
import { findGoalPath } from '../model/goal-path'
import DayParts from '../edit/day-parts.vue'
import { editGoalPart } from '../edit/edit-goal-part'

/** By how many days a task of an adopted plan is postponed, from the loaded `sDeadline` to the entered `parts`. */
const getPostponedDays = ({ iAdopt, sDeadline, parts }: Values): number =>
  isSet(iAdopt) ? (countDays(sDeadline, joinDayParts(parts)) ?? 0) : 0

/** The form for editing a task. All loaded fields are sent back, even those that the form doesn't use. */
export default editGoalPart(({ iGoalId, iMilestoneId }) => ({
  title: 'Edit Task',
  backArrow: '#' + findGoalPath(iGoalId),
  load: { api: 'goal/milestoneGet' },
  data: { iGoalId, iMilestoneId },
  fill: task => {
    const { sTitle, year = '', month = '', day = '' } = task
    return { ...task, sTitle: toTypedText(sTitle), parts: { year, month, day } }
  },
  fields: [
    {
      name: 'sTitle',
      label: 'Title',
      kind: 'title',
      placeholder: 'Title',
      validate: title => isEmpty(title) && 'Please input Task Title.',
    },
    {
      name: 'parts',
      label: 'Give this task a deadline',
      kind: DayParts,
      validate(parts, task) {
        if (!validDeadline(joinDayParts(parts))) return 'Please give valid Task Deadline.'
        const isEarlier = getPostponedDays(task) < 0
        return isEarlier && ['Please set deadline later than %s', formatDay(task.sDeadline)]
      },
    },
  ],
  async beforeSending(task) {
    // A year or more is probably a typing error, which the member couldn't correct later, because earlier dates are refused.
    if (getPostponedDays(task) < 365) return
    const day = formatDay(joinDayParts(task.parts))
    const isAgreed = await $modal.ask(['Postpone this task to %s? After that, you can’t choose an earlier date.', day])
    if (!isAgreed) throw new Cancelled()
  },
  api: 'goal/taskEdit',
  body: task => {
    const { parts, ...fields } = task
    const body = { ...fields, ...parts, sDeadline: formatForSite(joinDayParts(parts), 'YYYY-MM-DD') }
    const postponedDays = getPostponedDays(task)
    // `iDateAdd` counts days, and `sDateAdd` thousandths of a day.
    return postponedDays ? { ...body, iDateAdd: postponedDays, sDateAdd: postponedDays * 1000 } : body
  },
  sendOptions: { failText: 'Cannot create task.' },
}))
