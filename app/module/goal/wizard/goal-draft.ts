import { isSet, type Id, readList, readText } from '@/global/request/values'
import { unescapeHTML } from '@/global/text/markup'
import { isEmpty } from '@/global/text/validator'
import { validDeadline } from '../model/deadline'

/** A day as it was typed, digit by digit. */
type DayText = Record<'month' | 'day' | 'year', string>

/** A task while it's being written: what its boxes hold, and what was saved of it. */
export class TaskDraft {
  text = ''
  title = ''
  parts: DayText = { month: '', day: '', year: '' }
  /** Set once the task is complete. */
  deadline?: DayText
  /** The deadline of a plan's task in the site's own words, until another is saved. */
  planned?: string
}

/** A goal while it's being written: one of the member's own, or one of a new team. */
export class GoalDraft {
  title = ''
  /** The last one is empty, for the next task. */
  tasks = [new TaskDraft()]
  /** Picked by the member, or with an `id` the plan's own. */
  photo?: { url: string; id?: Id }
  /** 1: the whole team sees it. */
  iPrivacy = 1
}

export const writeDay = ({ month, day, year }: DayText): string => [month, day, year].join('/')

export const getPicked = ({ photo }: GoalDraft): string => (photo && !photo.id ? photo.url : '')

/** Nothing stands in its boxes. */
export const isBlank = ({ text, parts }: TaskDraft): boolean => isEmpty(text + Object.values(parts).join(''))

export const isUntouched = (goal: GoalDraft): boolean => JSON.stringify(goal) === JSON.stringify(new GoalDraft())

/** A plan of the site as a goal to go on with. A task that lacks something waits for it. */
export function readPlan(plan: Record<string, any>): GoalDraft {
  const goal = new GoalDraft()
  goal.title = unescapeHTML(plan.title)
  goal.tasks = [...readList(plan.milestones).map(readTask), ...goal.tasks]
  if (isSet(plan.photo_id)) goal.photo = { url: readText(plan.photo), id: plan.photo_id }
  return goal
}

function readTask({ title, month, day, year, deadlinee }: Record<string, any>): TaskDraft {
  const task = new TaskDraft()
  task.text = task.title = unescapeHTML(title)
  task.parts = { month: readText(month), day: readText(day), year: readText(year) }
  if (isEmpty(task.title) || !validDeadline(writeDay(task.parts))) return task
  task.deadline = { ...task.parts }
  task.planned = readText(deadlinee)
  return task
}
