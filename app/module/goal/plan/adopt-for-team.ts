import { reactive } from 'vue'
import { type Id, isSameId, readList } from '@/global/request/values'
import { $http2 } from '@/global/request/http2'
import type { Reply } from '@/global/request/reply'
import { router } from '@/global/navigation/router'
import { t } from '@/global/language/language'
import { escapeHTML } from '@/global/text/markup'
import { formScreen } from '@/global/ui/form/form-screen'
import { getNewGoalAddress } from '../model/new-goal-address'
import { rememberHasTeam } from '../team/remember-has-team'
import { forgetQuestions } from './adoption'
import { trackAdoption } from './pending-adoption'

type Team = { id: Id; title: string }

/** The form that makes a plan the goal of a team. In its address, the plan's id is called `iGoalId`. */
export default formScreen(({ iGoalId: iPlanId, iCategoryId }) => {
  const data = reactive({ teams: [] as Team[], iTeamId: undefined as Id, sTeamName: '' })
  /** The id of the team from whose screen the member has come. */
  const { team: preselectedId } = router.currentRoute.value.query

  /** Creates a team with the entered name, and selects it in the form. So a second attempt doesn't create another one. */
  async function createTeam(): Promise<void> {
    const { sTeamName } = data
    const { team_id } = await $http2.post<Reply>(
      'goal/addTeamGoal',
      { iCategoryId, sTeamName },
      { replyNeeds: 'team_id' },
    )
    rememberHasTeam()
    data.teams.push({ id: team_id, title: escapeHTML(sTeamName) })
    data.iTeamId = team_id
  }

  async function adoptForTeam(): Promise<Reply> {
    if (!data.iTeamId) await createTeam()
    // `iPrivacy: 1` shows the goal to the whole team.
    const goal = { iPrivacy: 1, iId: iPlanId, sType: 'group', iTeamId: data.iTeamId }
    return $http2.post('goal/addGoalAdopt', goal)
  }

  return {
    title: 'Adopt Plans',
    backArrow: true,
    buttons: 'below',
    button: 'OK',
    text: 'Apply this plan to an existing team, or create a new team for this plan.',
    load: { api: 'goal/teamGoalFetch', data: {} },
    data,
    fill(reply) {
      const teams = readList(reply).map(({ iId, sTitle }): Team => ({ id: iId, title: sTitle }))
      // For members without a team, this returns nothing. The form then starts with its initial values.
      if (teams.length) return { teams, iTeamId: teams.find(({ id }) => isSameId(id, preselectedId))?.id }
    },
    fields: ({ teams, iTeamId }) => [
      {
        name: 'iTeamId',
        label: 'Select Existing Team',
        options: teams.length ? [{ id: '', title: t('New Team') }, ...teams] : [],
        labelInside: true,
      },
      {
        name: 'sTeamName',
        label: 'Add New Team Name',
        show: !iTeamId,
        kind: 'title',
        labelInside: true,
        required: 'Please input your team name',
      },
    ],
    api: 'goal/addGoalAdopt',
    sendOptions: { request: () => trackAdoption(iPlanId, adoptForTeam()) },
    onSuccess: () => forgetQuestions(iPlanId, iCategoryId),
    next: getNewGoalAddress,
  }
})
