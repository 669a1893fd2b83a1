import { reactive } from 'vue'
import { type Id, isSameId, readList } from '@/global/request/values'
import { $http2 } from '@/global/request/http2'
import { HttpError, type Reply } from '@/global/request/reply'
import { router } from '@/global/navigation/router'
import { t } from '@/global/language/language'
import { escapeHTML, unescapeHTML } from '@/global/text/markup'
import { formScreen } from '@/global/ui/form/form-screen'
import { getNewGoalAddress } from '../model/new-goal-address'
import { rememberHasTeam } from '../team/remember-has-team'
import { forgetQuestions } from './adoption'
import { trackAdoption } from './pending-adoption'

type Team = { id: Id; title: string }

const readTeams = (reply: unknown) => readList(reply).map(({ iId, sTitle }): Team => ({ id: iId, title: sTitle }))

/** Finds the id of the team that was just created, if the reply to its creation lacks the id. */
async function loadNewTeamId(name: string, oldTeams: Team[]): Promise<Id> {
  const teams = readTeams(await $http2.post('goal/teamGoalFetch', {}, { kind: 'load' }))
  const newTeams = teams.filter(({ id }) => !oldTeams.some(oldTeam => isSameId(oldTeam.id, id)))
  const team = newTeams.find(({ title }) => unescapeHTML(title).trim() === name.trim())
  // Treated like an unusable reply: the member reads that something has failed, and can try again.
  if (!team) throw new HttpError(200, teams)
  return team.id
}

/** The form that makes a plan the goal of a team. In its address, the plan's id is called `iGoalId`. */
export default formScreen(({ iGoalId: iPlanId, iCategoryId }) => {
  const data = reactive({ teams: [] as Team[], iTeamId: undefined as Id, sTeamName: '' })
  /** The id of the team from whose screen the member has come. */
  const { team: preselectedId } = router.currentRoute.value.query

  /**
   * The name of a team that was created, but whose id isn't known yet. If finding the id fails, the next attempt looks
   * for it again instead of creating a second team.
   */
  let nameWithoutId: string | undefined

  /** Creates a team with the entered name, and selects it in the form. */
  async function createTeam(): Promise<void> {
    const { sTeamName } = data
    let iTeamId: Id
    // After a failure, the member may have entered another name. Then that is another team.
    if (nameWithoutId !== sTeamName) {
      const reply: Reply = await $http2.post('goal/addTeamGoal', { iCategoryId, sTeamName })
      rememberHasTeam()
      nameWithoutId = sTeamName
      iTeamId = reply.team_id
    }
    iTeamId ??= await loadNewTeamId(sTeamName, data.teams)
    nameWithoutId = undefined
    data.teams.push({ id: iTeamId, title: escapeHTML(sTeamName) })
    data.iTeamId = iTeamId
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
      const teams = readTeams(reply)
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
