import { $history } from '@/global/navigation/router'
import { formScreen } from '@/global/ui/form/form-screen'
import GoalFooter from '@/module/core/footer/goal-footer.vue'
import { visibilities } from './visibilities'

/** The values of `sPrivacy` in the order of `iPrivacy`. */
const privacies = ['private', 'team']

/**
 * Nothing is chosen until the site has sent the current choice: a private goal must not be opened to all by mistake.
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
      bare: true,
      options: visibilities,
      isPrivacy: true,
      check: choice => choice < 0,
    },
  ],
  api: 'goal/editTeamVisibility',
  body: ({ iPrivacy }) => ({ iGoalId, iPrivacy: String(iPrivacy) }),
  next: () => $history.backTo(`/app/goal/${iGoalId}`),
}))
