import type { Id } from '@/global/request/values'
import { t } from '@/global/language/language'
import { isEmpty } from '@/global/text/validator'
import { getPicked, type GoalDraft, isBlank, isUntouched, writeDay, type TaskDraft } from './goal-draft'

interface TaskBody {
  sTitle: string
  sDeadline: string
}

/** What is sent of a task, or nothing as long as it isn't complete. */
type WriteTask = (task: TaskDraft, index: number) => TaskBody | undefined

/** In the member's own goals, only the saved title of a task is sent. */
const writeOwnTask: WriteTask = ({ title, deadline, planned }) =>
  deadline && { sTitle: title, sDeadline: planned || writeDay(deadline) }

/** The site takes no more tasks than this for a goal of a new team. */
const MOST_TASKS = 99

/** In a team's goals, the title is sent as it stands in its box, saved or not. */
const writeTeamTask: WriteTask = ({ text, deadline }, index) =>
  deadline && !isEmpty(text) && index < MOST_TASKS
    ? { sTitle: text, sDeadline: [deadline.year, deadline.month, deadline.day].join('-') }
    : undefined

const writeTasks = ({ tasks }: GoalDraft, name: string, write: WriteTask): Record<string, TaskBody> =>
  Object.fromEntries(
    tasks.flatMap((task, i) => {
      const body = write(task, i)
      return body ? [[`${name}_${i + 1}`, body]] : []
    }),
  )

export const writeOwnGoal = (goal: GoalDraft, iCategoryId: Id) => ({
  iCategoryId,
  sTitle: goal.title,
  oGoal: Object.fromEntries(goal.tasks.flatMap(({ title }, i) => (title ? [[`mile_${i + 1}`, []]] : []))),
  aMilestones: writeTasks(goal, 'mile', writeOwnTask),
  aTasks: {},
  iPhotoId: goal.photo?.id ?? 0,
  iWidth: 0,
  iHeight: 0,
  sCoordinates: '',
})

/** A team's goal counts once it has a title and its first task. */
export const isComplete = ({ title, tasks }: GoalDraft): boolean => !isEmpty(title) && !!tasks[0]?.deadline

export function writeTeamGoals(goals: GoalDraft[]) {
  const aGoals: Record<string, object> = {}
  const aMilestones: Record<string, TaskBody> = {}
  goals.forEach((goal, i) => {
    if (!isComplete(goal)) return
    const name = `goal_${i + 1}`
    aGoals[name] = {
      sTitle: goal.title,
      sImg: getPicked(goal),
      iPhotoId: String(goal.photo?.id ?? 0),
      iPrivacy: String(goal.iPrivacy),
    }
    Object.assign(aMilestones, writeTasks(goal, name, writeTeamTask))
  })
  return { aGoals, aMilestones }
}

/** The names of everything that was entered and would not be sent. */
export const findLeftOut = (goals: GoalDraft[], isTeam: boolean): string[] =>
  goals.flatMap((goal, i) => {
    if (isTeam && !isComplete(goal)) return isUntouched(goal) ? [] : [goal.title.trim() || t('Goal %s', i + 1)]
    const write = isTeam ? writeTeamTask : writeOwnTask
    return goal.tasks.flatMap((task, i) =>
      isLeftOut(task, write(task, i)) ? [task.text.trim() || task.title.trim() || t('Task %s', i + 1)] : [],
    )
  })

function isLeftOut(task: TaskDraft, sent?: TaskBody): boolean {
  const { text, title, parts, deadline } = task
  if (!sent) return !isBlank(task) || !!title
  return (!isEmpty(text) && text !== sent.sTitle) || writeDay(parts) !== writeDay(deadline!)
}
