import { isSet, type Id, readList, readText } from '@/global/request/values'
import { unescapeHTML } from '@/global/text/markup'
import { isEmpty } from '@/global/text/validator'
import { type DayParts, joinDayParts, validDeadline } from '../model/deadline'

/** A task that is being edited. The phone stores it under these names, so they must stay as they are. */
export class TaskDraft {
  /** The title as it's typed. */
  text = ''
  /** The title as it was last saved. */
  title = ''
  /** The deadline as it's typed. */
  parts: DayParts = { month: '', day: '', year: '' }
  /** The deadline as it was last saved. With it, the task is complete. */
  deadline?: DayParts
  /** The deadline of a plan's task as the site has written it, until the member saves another one. */
  planned?: string
}

/** A goal that is being edited: a personal one, or one of a new team. */
export class GoalDraft {
  title = ''
  /** The last task is empty: it's the next one to be written. */
  tasks = [new TaskDraft()]
  /** With an `id`, it's the photo of a plan. Without one, the member has picked it. */
  photo?: { url: string; id?: Id }
  /** 1 if the whole team can see the goal, 0 if it's private. */
  iPrivacy = 1
}

/** Empty if the goal has no photo, or that of a plan, which the site already has. */
export const getPickedPhotoUrl = ({ photo }: GoalDraft): string => (photo && !photo.id ? photo.url : '')

/** The title hasn't changed since it was saved. */
export const isTitleSaved = ({ text, title }: TaskDraft): boolean => text === title

/** The deadline hasn't changed since it was saved. */
export const isDeadlineSaved = ({ deadline, parts }: TaskDraft): boolean =>
  !!deadline && joinDayParts(deadline) === joinDayParts(parts)

/** Nothing was typed for this task. */
export const isBlankTask = ({ text, parts }: TaskDraft): boolean => isEmpty(text + Object.values(parts).join(''))

/** Nothing was entered for this goal. The member may have chosen who can see it. */
export function isUntouched(goal: GoalDraft): boolean {
  const emptyGoal = new GoalDraft()
  return JSON.stringify({ ...goal, iPrivacy: emptyGoal.iPrivacy }) === JSON.stringify(emptyGoal)
}

/** Turns a plan into a goal that can be edited. Incomplete tasks get no deadline, so the member must complete them. */
export function toGoalDraft(plan: Record<string, any>): GoalDraft {
  const goal = new GoalDraft()
  goal.title = unescapeHTML(plan.title)
  // The empty task of the new draft stays the last one.
  goal.tasks.unshift(...readList(plan.milestones).map(toTaskDraft))
  if (isSet(plan.photo_id)) goal.photo = { url: readText(plan.photo), id: plan.photo_id }
  return goal
}

function toTaskDraft({ title, month, day, year, deadlinee }: Record<string, any>): TaskDraft {
  const task = new TaskDraft()
  task.text = task.title = unescapeHTML(title)
  task.parts = { month: readText(month), day: readText(day), year: readText(year) }
  if (isEmpty(task.title) || !validDeadline(joinDayParts(task.parts))) return task
  task.deadline = { ...task.parts }
  task.planned = readText(deadlinee)
  return task
}
