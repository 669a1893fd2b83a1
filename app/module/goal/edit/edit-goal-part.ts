import type { FormSettings } from '@/global/base/form/form-settings'
import { goToPage } from '@/global/navigation/navigation'
import { $history } from '@/global/navigation/router'
import { formScreen } from '@/global/ui/form/form-screen'
import GoalFooter from '@/module/core/footer/goal-footer.vue'
import { findGoalPath } from '../model/goal-path'

interface Props {
  iGoalId: string
  iMilestoneId: string
}

/**
 * Creates the screen of a form that edits a part of a goal, such as its date, and then returns to the goal. The request for
 * the current values contains the ids from the address of the form.
 */
export const editGoalPart = <const N extends string>(getSettings: (props: Props) => FormSettings<N>) =>
  formScreen<N>(props => {
    const goalPath = findGoalPath(props.iGoalId)
    const settings = getSettings(props)
    return {
      backArrow: true,
      footer: GoalFooter,
      next: () => $history.backTo(goalPath),
      ...settings,
      load: { ...settings.load!, method: 'get', data: { ...props }, onRefusal: () => goToPage('#' + goalPath) },
    }
  })
