import { formatDay, parseDay, toIsoDay } from '../../content/days.ts'
import { goalsOf, makeTask, serializeCompletion, type SiteTask } from '../../content/goals.ts'
import { makePost, postsOf } from '../../content/posts.ts'
import { drop, requireItem, type SitePart, toMarkup } from '../../site.ts'

const serializeTask = (task: SiteTask) => ({ ...task, deadline_txt: formatDay(task.day) })

const goal: SitePart = site => {
  const goals = goalsOf(site)
  const sortByDay = (tasks: SiteTask[]) => tasks.sort((a, b) => (a.day || '9').localeCompare(b.day || '9'))
  const withGoal = requireItem(({ iGoalId }) => goals.find(({ id }) => id === Number(iGoalId)))
  const withTask = requireItem(({ iMilestoneId, item_id }) => {
    const isNamed = ({ id }: SiteTask) => id === Number(iMilestoneId ?? item_id)
    const goal = goals.find(({ tasks }) => tasks.some(isNamed))
    return goal && { goal, task: goal.tasks.find(isNamed)! }
  })

  return {
    requests: {
      'goal/goalItem': withGoal((goal, { me }) => {
        const [year, month, day] = goal.day.split('-').map(Number)
        const isOwner = goal.owner === me.iUserId
        return {
          id: goal.id,
          title: goal.title,
          photo: goal.photo,
          ...(year && { year, month, day }),
          fields: [],
          ...serializeCompletion(goal),
          milestones: goal.tasks.map(serializeTask),
          is_owner: isOwner,
          isMember: goal.members.includes(me.iUserId),
          canEdit: isOwner,
          is_team: !!goal.iTeamId,
          iTeamId: goal.iTeamId,
          sType: goal.iTeamId ? 'group' : 'individual',
          iAdopt: goal.iAdopt,
          iTemplate: 0,
          bAllowComment: goal.bAllowComment,
          partners: goal.partners.map(partner => {
            const { sTitle, imgIcon } = site.member(partner.iUserId)!
            return { ...partner, sTitle, imgIcon }
          }),
        }
      }),
      'goal/goalDelete': withGoal(goal => drop(goals, goal)),
      'goal/memberLeave': withGoal((goal, { me }) => drop(goal.members, me.iUserId)),
      'goal/shareWithRallyon': withGoal((_goal, { data, me }) => {
        const post = { sActionType: 'goal_create_share', sContent: data.sContent }
        postsOf(site).unshift(makePost(site.newId(), me.iUserId, post))
      }),
      'goal/taskAdd': withGoal((goal, { data }) => {
        const task = makeTask(site.newId(), toMarkup(data.sTitle), toIsoDay(parseDay(data.sDeadline)))
        goal.tasks.push(task)
        sortByDay(goal.tasks)
        return { data: serializeTask(task) }
      }),
      'goal/taskDelete': withTask(({ goal, task }) => drop(goal.tasks, task)),
      'goal/milestoneItem': withTask(({ goal, task }) => ({ ...serializeTask(task), bCanComment: goal.bAllowComment })),
      'goal/milestoneGet': withTask(({ task: { title, day, ...task } }) => {
        const [year, month, date] = day.split('-').map(Number)
        return { ...task, sTitle: title, sDeadline: day, year: year || '', month: month || '', day: date || '' }
      }),
      'goal/taskEdit': withTask(({ goal, task }, { data }) => {
        Object.assign(task, { title: toMarkup(data.sTitle), day: toIsoDay(parseDay(data.sDeadline)) })
        sortByDay(goal.tasks)
      }),
      'goal/milestoneTaskGet': withTask(({ goal, task }) => ({
        aMembers: goal.members.map(id => ({
          user_id: id,
          user_title: site.member(id)!.sTitle,
          is_assigned: task.assigned.includes(id) ? 1 : 0,
        })),
      })),
      'goal/memberAssign': withTask(({ task }, { data }) => {
        const others = task.assigned.filter(id => id !== Number(data.iUserId))
        task.assigned = data.iAssigned ? [...others, Number(data.iUserId)] : others
      }),
      'goal/doCompleteMilestoneGoal': withTask(({ goal, task }, { data }) => {
        task.is_completed = data.status === 'complete' ? 1 : 0
        const { iCompletionShow, iCompletion } = serializeCompletion(goal)
        return { ...serializeTask(task), iCompletionShow, iCompletion, miles: [] }
      }),
    },
  }
}

export default goal
