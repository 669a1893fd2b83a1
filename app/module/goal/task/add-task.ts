import dayjs from 'dayjs'
import { getReactiveNow } from '@/global/device/state'
import { $history } from '@/global/navigation/router'
import { isEmpty } from '@/global/text/validator'
import { formScreen } from '@/global/ui/form/form-screen'
import GoalFooter from '@/module/core/footer/goal-footer.vue'
import { formatForSite, getTooEarlyError } from '../model/deadline'
import { findGoalPath } from '../model/goal-path'
import { DAY_MISSING } from './new-task'

/** The form that adds a task to a goal. On the screen of the goal there is a quicker way: the sheet of `NewTask`. */
export default formScreen(({ iGoalId }) => ({
  title: 'Add Task',
  footer: GoalFooter,
  data: { iGoalId },
  fields: () => [
    {
      name: 'sTitle',
      label: 'Task',
      kind: 'title',
      placeholder: 'Enter your task here...',
      validate: title => isEmpty(title) && 'Please input Task Title.',
    },
    {
      name: 'sDeadline',
      label: 'Set Task Deadline',
      kind: 'date',
      placeholder: 'Pick a date',
      inputProps: { min: dayjs(getReactiveNow()).format('YYYY-MM-DD') },
      required: DAY_MISSING,
      validate: getTooEarlyError,
    },
  ],
  api: 'goal/taskAdd',
  body: task => ({ ...task, sDeadline: formatForSite(task.sDeadline, 'MM/DD/YYYY') }),
  sendOptions: { failText: 'Cannot create task.' },
  next: () => $history.backTo(findGoalPath(iGoalId)),
}))
