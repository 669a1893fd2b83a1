import { dayFromNow } from '../../content/days.ts'
import { getDueTasks, goalsOf, makeGoal, serializeGoal } from '../../content/goals.ts'
import { getPage, refuse, type SitePart, toMarkup } from '../../site.ts'

const lists: SitePart = site => {
  const goals = goalsOf(site)
  return {
    requests: {
      'goal/myGoalFetch': ({ data, me }) => {
        const mine = goals.filter(({ owner, iTeamId }) => owner === me.iUserId && !iTeamId)
        return getPage(mine, data.iPage, data.iLimit).map(serializeGoal)
      },
      'goal/forcusGoalFetch': ({ data, me }) => {
        const due = getDueTasks(goals.filter(({ members }) => members.includes(me.iUserId)))
        return getPage(due, data.iPage, data.iLimit)
      },
      'goal/addGoal': ({ data, me }) => {
        if (!String(data.sTitle).trim()) return refuse('Please enter a title.')
        const made = { title: toMarkup(data.sTitle), owner: me.iUserId, day: dayFromNow(90), photo: '' }
        const goal = makeGoal(site.newId(), made)
        goals.unshift(goal)
        return { goal_id: goal.id }
      },
    },
  }
}

export default lists
