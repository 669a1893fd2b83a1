import { makeTeam, teamCategories, teamsOf } from './content/teams.ts'
import { page, type SitePart, toMarkup } from './site.ts'

const team: SitePart = site => {
  const teams = teamsOf(site)
  return {
    requests: {
      'goal/teamGoalFetch': ({ data, me }) =>
        page(
          teams.filter(({ members }) => members.includes(me.iUserId)),
          data.iPage,
          data.iLimit,
        ).map(({ id: iId, title: sTitle, photo: sBackgroundUrl }) => ({ iId, sTitle, sBackgroundUrl })),
      'goal/goalCateTeam': () => ({ team: teamCategories }),
      'goal/addTeamGoal': ({ data, me }) => {
        const made = { title: toMarkup(data.sTeamName), iCategory: Number(data.iCategoryId), owner: me.iUserId }
        const team = makeTeam(site.newId(), made)
        teams.unshift(team)
        return { team_id: team.id }
      },
    },
  }
}

export default team
