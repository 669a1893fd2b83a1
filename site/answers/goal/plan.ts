import { dayFromNow } from '../../content/days.ts'
import { goalsOf, makeGoal, makeTask } from '../../content/goals.ts'
import { categories, plans, type SitePlan } from '../../content/plans.ts'
import { getPage, requireItem, type SitePart } from '../../site.ts'

const serializePlan = ({ id, title, photo, iAdoptCount, aCategoryId, tasks }: SitePlan) => ({
  id,
  title,
  photo,
  iAdoptCount,
  aCategoryId,
  milestones: tasks.map(([title]) => ({ title })),
})

const plan: SitePart = site => {
  const goals = goalsOf(site)
  return {
    requests: {
      'goal/listPersonalCategory': () =>
        categories.personal.map(({ id, title }) => ({ iCategoryId: id, sTitle: title })),
      'goal/goalTemplate': ({ data }) => {
        const isWanted = ({ aCategoryId }: SitePlan) => !data.sGoalType || aCategoryId.individual
        return getPage(plans.filter(isWanted), data.iPage, data.iLimit).map(serializePlan)
      },
      'goal/goalMentorTemplate': ({ data }) => {
        const own = plans.filter(({ owner }) => owner === Number(data.iUserId))
        return getPage(own, data.iPage, data.iLimit).map(serializePlan)
      },
      'goal/addGoalAdopt': requireItem(({ iId }) => plans.find(({ id }) => id === Number(iId)))(
        (plan, { data, me }) => {
          const goal = makeGoal(site.newId(), {
            title: plan.title,
            photo: plan.photo,
            owner: me.iUserId,
            iAdopt: 1,
            iTeamId: Number(data.iTeamId ?? 0),
            day: dayFromNow(plan.tasks.at(-1)?.[1] ?? 90),
            tasks: plan.tasks.map(([title, days]) => ({
              ...makeTask(site.newId(), title, dayFromNow(days)),
              iAdopt: 1,
            })),
          })
          goals.unshift(goal)
          return { goal_id: goal.id }
        },
      ),
    },
  }
}

export default plan
