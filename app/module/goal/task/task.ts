import { Model } from '@/global/base/item/model'
import { type Flag, firstText, type Id, isSet, type Text } from '@/global/request/values'
import { readDay } from '@/global/text/dates'

/** A task of a goal. The site calls tasks "milestones", so the names of their fields, requests and addresses do, too. */
export class Task extends Model {
  override idAttribute = 'id'
  override sModelType = 'goal_milestone'

  declare title?: Text
  declare is_completed?: Flag
  /** The task belongs to an adopted plan. */
  declare iAdopt?: Flag
  /** A done task of an adopted plan can't be reopened. With `iAllowUndo`, despite its name, its row is even locked. */
  declare iCheckUndo?: Flag
  declare iAllowUndo?: Flag
  /** The due date, formatted by the site. */
  declare deadline_txt?: string

  override getId(): Id {
    return this.id
  }

  override getTitle(): string {
    return firstText(this.title, this.sTitle)
  }

  isDone(): boolean {
    return isSet(this.is_completed)
  }

  /** What a swipe does. Some done tasks of adopted plans can't be reopened: their row is locked, or springs back. */
  getSwipeEffect(): 'locked' | 'springBack' | 'complete' | 'undo' {
    if (!this.isDone()) return 'complete'
    if (!isSet(this.iAdopt) || !isSet(this.iCheckUndo)) return 'undo'
    return isSet(this.iAllowUndo) ? 'locked' : 'springBack'
  }
}

/** The two threads of a task, with their numbers in addresses and requests. */
export const threads = { comments: 0, notes: 1 }

/** Sorts tasks by due date, the earliest first. Tasks without a readable date stay in their order at the end. */
export function sortByDeadline(tasks: Task[]): Task[] {
  const getDueTime = (task: Task) => readDay(task.deadline_txt)?.valueOf() ?? Number.MAX_SAFE_INTEGER
  return [...tasks].sort((a, b) => getDueTime(a) - getDueTime(b))
}
