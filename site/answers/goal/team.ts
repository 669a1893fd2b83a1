import { getDueTasks, goalsOf, makeGoal, serializeGoal, type SiteGoal } from '../../content/goals.ts'
import { dayFromNow, now } from '../../content/days.ts'
import { isNew } from '../../content/per-site.ts'
import { talkOf, toThreadId } from '../../content/talk.ts'
import { type SiteTeam, teamCategories, teamsOf } from '../../content/teams.ts'
import { getPage, requireItem, type SitePart, toMarkup } from '../../site.ts'

const team: SitePart = site => {
  const teams = teamsOf(site)
  const goals = goalsOf(site)
  const startTime = now()
  const withTeam = requireItem(({ iTeamId, iId }) => teams.find(({ id }) => id === Number(iTeamId ?? iId)))
  const withGoal = requireItem(({ iGoalId }) => goals.find(({ id }) => id === Number(iGoalId)))
  const getGoals = (team: SiteTeam) => goals.filter(({ iTeamId }) => iTeamId === team.id)
  const getTasksWithGoals = (team: SiteTeam) => getGoals(team).flatMap(goal => goal.tasks.map(task => ({ goal, task })))

  const appLink = (address: string, text: string) => `<a href="#/app/${address}">${text}</a>`
  const makeTeamNews = (team: SiteTeam) =>
    getTasksWithGoals(team).map(({ goal, task }, i) => {
      const member = site.member(team.members[i % team.members.length])!
      const what = task.is_completed ? `completed the task “${task.title}” of` : `wrote about “${task.title}” in`
      return {
        iId: goal.id,
        sMessage: `${appLink(`user/${member.iUserId}`, member.sTitle)} ${what} ${appLink(`goal/${goal.id}`, goal.title)}`,
        sType: task.is_completed ? 'goal_completed' : 'goal_commented',
        iTimeStamp: startTime - (i + 1) * 40_000,
      }
    })

  return {
    requests: {
      'goal/teamGoalFetch': ({ data, me }) =>
        getPage(
          teams.filter(({ members }) => members.includes(me.iUserId)),
          data.iPage,
          data.iLimit,
        ).map(({ id: iId, title: sTitle, photo: sBackgroundUrl }) => ({ iId, sTitle, sBackgroundUrl })),
      'goal/goalCateTeam': () => ({ team: teamCategories }),
      'goal/addTeamGoal': ({ data, me }) => {
        const made = { title: toMarkup(data.sTeamName), iCategory: Number(data.iCategoryId), owner: me.iUserId }
        return { team_id: talkOf(site).addTeam(made).id }
      },
      'goal/addGoalForTeam': withTeam((team, { data, me }) => {
        const { id: iTeamId, members } = team
        const made = { title: toMarkup(data.sTitle), owner: me.iUserId, day: dayFromNow(90), photo: '' }
        const goal = makeGoal(site.newId(), { ...made, iTeamId, members: [...members] })
        goals.unshift(goal)
        return { goal_id: goal.id }
      }),

      'goal/teamGoalDetail': withTeam(team =>
        getGoals(team)
          .map(serializeGoal)
          .map(({ id: iId, ...goal }) => ({ iId, ...goal })),
      ),
      'goal/teamGoalHomeDetail': withTeam((team, { me }) => ({
        sTitle: team.title,
        stats: {
          iSmileyCount: isNew(team.id) ? 0 : 24,
          iCommentCount: isNew(team.id) ? 0 : 9,
          iCompletedTaskCount: getTasksWithGoals(team).filter(({ task }) => task.is_completed).length,
        },
        canAdd: true,
        canEditRoadmap: team.owner === me.iUserId,
        iIdDiscussion: toThreadId(team.id),
        iCategory: team.iCategory,
      })),
      'goal/forcusGoalDetailFetch': withTeam((team, { data }) =>
        getPage(getDueTasks(getGoals(team)), data.iPage, data.iLimit),
      ),
      'goal/recentGoalDetailFetch': withTeam((team, { data }) => getPage(makeTeamNews(team), data.iPage, data.iLimit)),
      'goal/membersGoalDetailFetch': withTeam(({ members }, { data }) =>
        getPage(members, data.iPage, data.iLimit).map(id => {
          const { iUserId, sTitle, imgIcon: sPhotoUrl } = site.member(id)!
          return { iUserId, sTitle, sPhotoUrl }
        }),
      ),

      'goal/sendInvite': withTeam(({ invited }, { data }) => {
        for (const { sEmail, allowed } of data.aEmail)
          invited.push({ iUserId: site.newId(), sEmail, iAllowPermission: allowed })
      }),
      'goal/membersInviteFetch': withTeam(({ invited }) =>
        invited.map(person => ({ ...person, sPhotoUrl: site.member(person.iUserId)?.imgIcon ?? '' })),
      ),
      'goal/removeMembersInvite': withTeam((team, { data }) => {
        team.invited = team.invited.filter(({ iUserId }) => !data.aUser.includes(iUserId))
      }),
      'goal/upgradePermissionOnTeam': withTeam(({ invited }, { data }) => {
        const person = invited.find(({ iUserId }) => iUserId === data.iUserId)
        if (person) person.iAllowPermission = data.allowed
      }),

      'goal/formEditVisibility': withGoal(({ isPrivate }: SiteGoal) => ({ sPrivacy: isPrivate ? 'private' : 'team' })),
      'goal/editTeamVisibility': withGoal((goal, { data }) => void (goal.isPrivate = data.iPrivacy === '0')),
    },
  }
}

export default team
