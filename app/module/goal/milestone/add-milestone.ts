import dayjs from 'dayjs'
import { $history } from '@/global/navigation/router'
import { isEmpty } from '@/global/text/validator'
import { formScreen } from '@/global/ui/form/form-screen'
import GoalFooter from '@/module/core/footer/goal-footer.vue'
import { findPastDay } from '../model/deadline'
import { DAY_MISSING } from './new-task'

/** Adds a task to a goal. On the goal itself there is a quicker way: `NewTask`. */
export default formScreen(({ iGoalId }) => ({
  title: 'Add Task',
  footer: GoalFooter,
  data: { iGoalId },
  fields: [
    {
      name: 'sTitle',
      label: 'Task',
      kind: 'title',
      placeholder: 'Enter your task here...',
      check: title => isEmpty(title) && 'Please input Task Title.',
    },
    {
      name: 'sDeadline',
      label: 'Set Task Deadline',
      kind: 'date',
      placeholder: 'Pick a date',
      input: { min: dayjs().format('YYYY-MM-DD') },
      required: DAY_MISSING,
      check: findPastDay,
    },
  ],
  api: 'goal/taskAdd',
  body: ({ sDeadline, ...task }) => ({ ...task, sDeadline: sDeadline.replaceAll('-', '/') }),
  sending: { failText: 'Cannot create task.' },
  next: () => $history.backTo(`/app/goal/${iGoalId}`),
}))
