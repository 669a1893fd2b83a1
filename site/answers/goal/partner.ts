import { goalsOf, serializeGoal, type SiteGoal } from '../../content/goals.ts'
import { getPage, isFound, requireItem, type SitePart } from '../../site.ts'

const partner: SitePart = site => {
  const goals = goalsOf(site)
  const getPersonalGoals = (owner: number) => goals.filter(goal => goal.owner === owner && !goal.iTeamId)
  const withGoal = requireItem(({ iGoalId }) => goals.find(({ id }) => id === Number(iGoalId)))
  const findPartner = ({ partners }: SiteGoal, id: unknown) => partners.find(({ iUserId }) => iUserId === Number(id))
  const setPartner = (goal: SiteGoal, id: unknown, checked: boolean) => {
    const partner = findPartner(goal, id)
    if (partner) partner.checked = checked
    else goal.partners.push({ iUserId: Number(id), checked })
  }

  return {
    requests: {
      'goal/getInviteMessage': withGoal(
        ({ title }, { me }) =>
          `Hello,\n\nwould you help me with my goal “${title}”? Join me here & see how I get on: https://example.com/join\n\n${me.sFullName}`,
      ),
      // While a goal is being created, it has no id yet. So no goal is found, and nobody is marked as its partner.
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
              member: !!goal && !!findPartner(goal, id),
            })),
        }
      },
      'goal/memberInvitePartner': withGoal((goal, { data }) => {
        for (const id of data.sIds.split(',')) setPartner(goal, id, true)
      }),
      'goal/myPartnerGoalFetch': ({ data, me }) =>
        getPage(getPersonalGoals(me.iUserId), data.iPage, data.iLimit)
          .map(serializeGoal)
          .map(({ id: iId, ...goal }) => ({ iId, ...goal })),
      'goal/successPartnerGoal': requireItem(({ iUserId }) => site.member(iUserId))((user, { me }) => ({
        user: { iUserId: user.iUserId, sTitle: user.sTitle },
        goalViewerShared: getPersonalGoals(me.iUserId)
          .filter(goal => findPartner(goal, user.iUserId))
          .map(goal => ({ ...serializeGoal(goal), checked: findPartner(goal, user.iUserId)!.checked })),
        goalSharedWithViewer: goals
          .filter(({ owner }) => owner === user.iUserId)
          .filter(goal => goal.members.includes(me.iUserId) || findPartner(goal, me.iUserId)?.checked)
          .map(serializeGoal),
      })),
      'goal/updatePartnerGoal': withGoal((goal, { data }) => setPartner(goal, data.iUserId, data.bChecked)),
    },
  }
}

export default partner
