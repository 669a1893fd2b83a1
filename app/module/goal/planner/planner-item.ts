import dayjs from 'dayjs'
import { checkboxOutline, flagOutline, peopleOutline, repeatOutline } from 'ionicons/icons'
import { Model } from '@/global/base/item/model'
import { getReactiveNow } from '@/global/device/state'
import { t } from '@/global/language/language'
import { type Count, type Flag, isSet } from '@/global/request/values'
import { changeByGet, type SendOptions } from '@/global/request/send'
import type { HabitStatus } from '@/module/habit/habit'

interface ItemRequest {
  api: string
  data: object
  options: SendOptions
}

interface Kind {
  icon: string
  color: string
  background: string
  /** `status` is how the day of a habit is marked. */
  getCompletionRequest: (id: number, status?: HabitStatus) => ItemRequest
  getReopeningRequest: (id: number) => ItemRequest
}

/** An empty `status` reopens the task. */
const toTaskRequest = (item_id: number, status: string): ItemRequest => ({
  api: 'goal/doCompleteMilestoneGoal',
  data: { item_id, status },
  options: changeByGet,
})
const toHabitRequest = (id: number, status: HabitStatus): ItemRequest => ({
  api: 'goal/changeStatusHabit',
  data: { id, status },
  options: { failText: 'Cannot save data' },
})

const kinds: Record<string, Kind> = {
  goal_todo: {
    icon: checkboxOutline,
    color: 'var(--todo)',
    background: 'var(--todo-pale)',
    getCompletionRequest: item_id => ({ api: 'goal/todoComplete', data: { item_id }, options: changeByGet }),
    getReopeningRequest: item_id => ({ api: 'goal/removecompletetodo', data: { item_id }, options: changeByGet }),
  },
  goal_milestone: {
    icon: flagOutline,
    color: 'var(--task)',
    background: 'var(--task-pale)',
    getCompletionRequest: id => toTaskRequest(id, 'complete'),
    getReopeningRequest: id => toTaskRequest(id, ''),
  },
  habit: {
    icon: repeatOutline,
    color: 'var(--habit)',
    background: 'var(--habit-pale)',
    getCompletionRequest: (id, status = 'done') => toHabitRequest(id, status),
    getReopeningRequest: id => toHabitRequest(id, 'new'),
  },
}

/** What differs in the row of a team's item. */
const teamLook = { icon: peopleOutline, color: 'var(--action)', background: 'var(--action-pale)' }

/** A row of the planner: a to-do, a task of a goal or a habit. An id is unique only among rows of the same kind. */
export class PlannerItem extends Model {
  override idAttribute = 'iId'
  override sModelType = 'goals'

  declare iId: number
  declare sType?: string
  /** What the item is, in the site's words, such as "To-do". */
  declare sTypeTitle?: string
  /** The due date of a task, such as "in 5 days". */
  declare dayExpireComplete?: string
  /** When a to-do's reminder is due, such as "Friday 9:00". False without a reminder. */
  declare remindTime?: string | false
  /** The time of the reminder has passed. */
  declare bExpired?: Flag
  declare iTeam?: Flag
  declare iGoalId?: number
  /** The site sets the first two of these for a to-do with a reminder, and `reminded` once it has sent that. */
  declare duration?: Count
  declare time?: string
  declare reminded?: Flag

  override getType(): string {
    return this.sType || ''
  }

  getKind(): Kind | undefined {
    const kind = kinds[this.getType()]
    return kind && isSet(this.iTeam) ? { ...kind, ...teamLook } : kind
  }

  hasPendingReminder(): boolean {
    return this.getType() === 'goal_todo' && !!this.duration && !!this.time && !isSet(this.reminded)
  }

  hasExpiredReminder(): boolean {
    return !!this.remindTime && isSet(this.bExpired)
  }

  /** Returns the time of a to-do's reminder, the due date of a task, or otherwise the item's age. */
  getTimeText(): string {
    if (this.remindTime) return this.remindTime
    return this.getType() === 'goal_milestone' ? (this.dayExpireComplete ?? '') : this.getAgeText()
  }

  /** For example "3 days old". */
  private getAgeText(): string {
    const now = getReactiveNow().getTime()
    // If the phone's clock is slow, a new to-do has a time in the future. Then it's shown as created now.
    const created = Math.min(this.getTimestamp(), now)
    return created ? t('%s old', dayjs(created).from(now, true)) : ''
  }
}
