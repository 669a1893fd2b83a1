import type { Id } from '@/global/request/values'
import { t } from '@/global/language/language'
import { isEmpty } from '@/global/text/validator'
import { formatForSite, joinDayParts } from '../model/deadline'
import {
  getPickedPhotoUrl,
  type GoalDraft,
  isBlankTask,
  isDeadlineSaved,
  isUntouched,
  type TaskDraft,
} from './goal-draft'

interface TaskBody {
  sTitle: string
  sDeadline: string
}

/** Returns what is sent of a task, or undefined if the task is incomplete. */
type ToTaskBody = (task: TaskDraft, index: number) => TaskBody | undefined

/** For a personal goal: sends titles as they were last saved, and a plan's deadlines as the site has written them. */
const toOwnTaskBody: ToTaskBody = ({ text, title, deadline, planned }) => {
  if (!deadline || isEmpty(text)) return
  return { sTitle: title, sDeadline: planned || formatForSite(joinDayParts(deadline), 'MM/DD/YYYY') }
}

/** The site accepts no more tasks than this for a goal of a new team. */
const MOST_TASKS = 99

/** For a team's goal: sends titles as they were typed, even if they weren't saved. */
const toTeamTaskBody: ToTaskBody = ({ text, deadline }, index) => {
  if (!deadline || isEmpty(text) || index >= MOST_TASKS) return
  return { sTitle: text, sDeadline: formatForSite(joinDayParts(deadline), 'YYYY-MM-DD') }
}

/** The complete tasks. Their keys are `prefix` and the number of the task, such as "mile_1". */
function toCompleteTaskBodies({ tasks }: GoalDraft, prefix: string, toBody: ToTaskBody): Record<string, TaskBody> {
  const bodies: Record<string, TaskBody> = {}
  tasks.forEach((task, i) => {
    const body = toBody(task, i)
    if (body) bodies[`${prefix}_${i + 1}`] = body
  })
  return bodies
}

/** The site expects an empty list for each task that has a title: `{ mile_1: [], mile_2: [] }`. */
function toEmptyLists({ tasks }: GoalDraft): Record<string, []> {
  const names = tasks.flatMap(({ title }, i) => (title ? `mile_${i + 1}` : []))
  return Object.fromEntries(names.map(name => [name, []]))
}

/** What the site expects with a photo that wasn't cropped. */
export const uncropped = { iWidth: 0, iHeight: 0, sCoordinates: '' }

export const toOwnGoalBody = (goal: GoalDraft, iCategoryId: Id) => ({
  iCategoryId,
  sTitle: goal.title,
  oGoal: toEmptyLists(goal),
  aMilestones: toCompleteTaskBodies(goal, 'mile', toOwnTaskBody),
  // The site expects this field, although it's always empty.
  aTasks: {},
  iPhotoId: goal.photo?.id ?? 0,
  ...uncropped,
})

/** A team's goal is complete once it has a title, and its first task has a deadline. */
export const isComplete = ({ title, tasks }: GoalDraft): boolean => !isEmpty(title) && !!tasks[0]?.deadline

/** Leaves out incomplete goals. */
export function toTeamGoalsBody(goals: GoalDraft[]) {
  const aGoals: Record<string, object> = {}
  const aMilestones: Record<string, TaskBody> = {}
  goals.forEach((goal, i) => {
    if (!isComplete(goal)) return
    const name = `goal_${i + 1}`
    aGoals[name] = {
      sTitle: goal.title,
      sImg: getPickedPhotoUrl(goal),
      iPhotoId: String(goal.photo?.id ?? 0),
      iPrivacy: String(goal.iPrivacy),
    }
    Object.assign(aMilestones, toCompleteTaskBodies(goal, name, toTeamTaskBody))
  })
  return { aGoals, aMilestones }
}

/** Returns the titles of the goals and tasks for which something was entered that won't be sent. */
export const getIgnoredTitles = (goals: GoalDraft[], isTeam: boolean): string[] =>
  goals.flatMap((goal, i) => {
    if (!isTeam) return getIgnoredTaskTitles(goal, toOwnTaskBody)
    if (isComplete(goal)) return getIgnoredTaskTitles(goal, toTeamTaskBody)
    return isUntouched(goal) ? [] : [goal.title.trim() || t('Goal %s', i + 1)]
  })

const getIgnoredTaskTitles = ({ tasks }: GoalDraft, toBody: ToTaskBody): string[] =>
  tasks.flatMap((task, i) => {
    if (!hasIgnoredInput(task, toBody(task, i))) return []
    return [task.text.trim() || task.title.trim() || t('Task %s', i + 1)]
  })

/** Whether something was entered for the task that isn't in what will be sent of it. */
function hasIgnoredInput(task: TaskDraft, bodyToSend?: TaskBody): boolean {
  if (!bodyToSend) return !isBlankTask(task) || !!task.title
  return task.text !== bodyToSend.sTitle || !isDeadlineSaved(task)
}
