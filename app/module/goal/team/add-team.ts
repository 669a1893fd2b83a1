import { t } from '@/global/language/language'
import { isEmpty } from '@/global/text/validator'
import { formScreen } from '@/global/ui/form/form-screen'
import { rememberHasTeam } from './remember-has-team'

/** The form that creates a team. Then it opens the form for the team's first goal. */
export default formScreen(() => ({
  title: 'Create New Team',
  buttons: 'icons',
  load: { api: 'goal/goalCateTeam', method: 'get' },
  fields: (_data, { team: accountTypes }) => [
    {
      name: 'sTeamName',
      label: "Get started by entering your team's name here...",
      kind: 'title',
      labelInside: true,
      validate: name => isEmpty(name) && 'Please input your team name',
    },
    { name: 'iCategoryId', label: 'Account Type', options: accountTypes, initial: 1 },
  ],
  api: 'goal/addTeamGoal',
  // Otherwise members who close the form for the first goal don't know that the team exists, and create another one.
  sendOptions: { toast: ({ message }) => message || t('Created Successfully!') },
  onSuccess: rememberHasTeam,
  next: ({ team_id }) => (team_id ? `#/app/goal/add/team/${team_id}` : '#/app/goals'),
}))
