import { $history } from '@/global/navigation/router'
import { formScreen } from '@/global/ui/form/form-screen'
import { findGoalPath } from '../model/goal-path'

/** The form that turns off the notifications of a goal. All other fields of the reply are sent back unchanged. */
export default formScreen(({ iGoalId }) => ({
  title: 'Notifications',
  load: { api: 'goal/formEditNotification', data: { iGoalId } },
  fill: reply => reply,
  fields: [
    {
      name: 'bIsAgree',
      label: 'Disable all notifications for this goal',
      kind: 'tick',
      inputProps: { on: true, off: false },
      note: '* Options to edit and customize notifications are available on desktop only',
    },
  ],
  api: 'goal/editGoalNotification',
  body: form => ({ ...form, iGoalId }),
  button: 'SAVE',
  buttons: 'below',
  next: () => $history.backTo(findGoalPath(iGoalId)),
}))
