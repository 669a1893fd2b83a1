import { $history } from '@/global/navigation/router'
import { formScreen } from '@/global/ui/form/form-screen'
import GoalFooter from '@/module/core/footer/goal-footer.vue'
import { findGoalPath } from '../model/goal-path'
import { visibilities } from './visibilities'

/** The site sends one of these words as `sPrivacy`, and expects the index of the new one as `iPrivacy`. */
const privacies = ['private', 'team']

/**
 * The form that sets who can see a team's goal. Nothing is selected until the current choice is loaded, so that a private
 * goal doesn't become visible to the whole team by mistake.
 */
export default formScreen(({ iGoalId }) => ({
  title: 'Goal Visibility',
  backArrow: true,
  footer: GoalFooter,
  load: { api: 'goal/formEditVisibility', data: { iGoalId } },
  fill: ({ sPrivacy }) => ({ iPrivacy: privacies.indexOf(sPrivacy) }),
  fields: [
    {
      name: 'iPrivacy',
      label: 'Goal Visibility',
      kind: 'list',
      labelInside: true,
      options: visibilities,
      isPrivacy: true,
      // -1 if nothing is selected.
      validate: choice => choice < 0,
    },
  ],
  api: 'goal/editTeamVisibility',
  body: ({ iPrivacy }) => ({ iGoalId, iPrivacy: String(iPrivacy) }),
  next: () => $history.backTo(findGoalPath(iGoalId)),
}))
