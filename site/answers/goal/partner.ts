import { goalsOf, showGoal, type SiteGoal } from '../../content/goals.ts'
import { about, isFound, page, type SitePart } from '../../site.ts'

const partner: SitePart = site => {
  const goals = goalsOf(site)
  const goalsFrom = (owner: number) => goals.filter(goal => goal.owner === owner && !goal.iTeamId)
  const withGoal = about(({ iGoalId }) => goals.find(({ id }) => id === Number(iGoalId)))
  const find = ({ partners }: SiteGoal, id: unknown) => partners.find(({ iUserId }) => iUserId === Number(id))
  const share = (goal: SiteGoal, id: unknown, checked: boolean) => {
    const partner = find(goal, id)
    if (partner) partner.checked = checked
    else goal.partners.push({ iUserId: Number(id), checked })
  }

  return {
    requests: {
      'goal/getInviteMessage': withGoal(
        ({ title }, { me }) =>
          `Hello,\n\nwould you help me with my goal “${title}”? Join me here & see how I get on: https://example.com/join\n\n${me.sFullName}`,
      ),
      // Before there is a goal, anybody can be found.
      'goal/memberSearch': ({ data, me }) => {
        const goal = goals.find(({ id }) => id === Number(data.iGoalId))
        const chosen = String(data.sCurrent ?? '').split(',')
        return {
          users: site.members
            .filter(member => member !== me && !chosen.includes(String(member.iUserId)))
            .filter(member => isFound(data.sSearch, member.sTitle, member.sEmail))
            .map(({ iUserId: id, sTitle: label, imgIcon: photo }) => ({
              id,
              label,
              photo,
              member: !!goal && !!find(goal, id),
            })),
        }
      },
      'goal/memberInvitePartner': withGoal((goal, { data }) => {
        for (const id of data.sIds.split(',')) share(goal, id, true)
      }),
      'goal/myPartnerGoalFetch': ({ data, me }) =>
        page(goalsFrom(me.iUserId), data.iPage, data.iLimit)
          .map(showGoal)
          .map(({ id: iId, ...goal }) => ({ iId, ...goal })),
      'goal/successPartnerGoal': about(({ iUserId }) => site.member(iUserId))((user, { me }) => ({
        user: { iUserId: user.iUserId, sTitle: user.sTitle },
        goalViewerShared: goalsFrom(me.iUserId)
          .filter(goal => find(goal, user.iUserId))
          .map(goal => ({ ...showGoal(goal), checked: find(goal, user.iUserId)!.checked })),
        goalSharedWithViewer: goals
          .filter(({ owner }) => owner === user.iUserId)
          .filter(goal => goal.members.includes(me.iUserId) || find(goal, me.iUserId)?.checked)
          .map(showGoal),
      })),
      'goal/updatePartnerGoal': withGoal((goal, { data }) => share(goal, data.iUserId, data.bChecked)),
    },
  }
}

export default partner
