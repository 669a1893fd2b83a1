import { markRaw } from 'vue'
import { BaseController } from '@/global/base/base-controller'
import { itemDeleted } from '@/global/base/item/item-events'
import { openModal } from '@/global/dialog/overlay'
import type { Reply } from '@/global/request/reply'
import { changeByGet } from '@/global/request/send'
import { escapeHTML } from '@/global/text/markup'
import { type Day, getToday, toKey, toMonth, toSiteWeek } from './days'
import type { Habit, HabitStatus } from './habit'
import type { Habits } from './habits'

/** A habit with its months of days. */
export class HabitRow extends BaseController {
  isOpen = false
  /** How many months the member has turned on from today's. */
  private turned = 0
  /** The day on which it was opened last. */
  private openedOn = toKey(getToday())
  /** The last day that was tapped: its notes show. */
  day?: Day
  /** The menu in which that day is marked. */
  isMenuOpen = false
  /** Marks that the site has yet to confirm. */
  private marks: Record<string, { status: HabitStatus } | undefined> = {}

  constructor(
    readonly habit: Habit,
    readonly list: Habits,
  ) {
    super()
  }

  /** As `toMonth` counts them. Today's may have begun while the row was open, over night. */
  get month(): number {
    return toMonth(getToday()) + this.turned
  }

  toggle(): void {
    this.isMenuOpen = false
    this.isOpen = !this.isOpen
    const today = toKey(getToday())
    if (!this.isOpen || this.openedOn === today) return
    this.openedOn = today
    this.turned = 0
  }

  turn(months: number): void {
    this.turned += months
  }

  choose(day: Day): void {
    this.day = day
    this.isMenuOpen = true
  }

  getStatus(day: Day): HabitStatus {
    return this.marks[toKey(day)]?.status ?? this.habit.getStatus(day)
  }

  /**
   * The mark shows at once. If the site refuses it, the day shows again what the site knows. Marks of the same day reach
   * it one after another.
   */
  async mark(action: number, status: HabitStatus): Promise<void> {
    const { marks } = this
    const chosen = this.day!
    const key = toKey(chosen)
    const mark = markRaw({ status })
    const isOneOfMany = Object.keys(marks).length > 0
    this.isMenuOpen = false
    if (marks[key]?.status === status) return
    marks[key] = mark
    // Unless there is a newer one.
    const forget = () => marks[key] === mark && delete marks[key]
    const whenDone = ({ streak }: Reply) => {
      this.habit.streak = streak ?? this.habit.streak
      this.habit.setStatus(chosen, status)
      forget()
    }
    const { day, week, year } = toSiteWeek(chosen)
    await this.send(
      'goal/habitDo',
      { id: this.habit.getId(), day, action, week_id: week, year },
      { ...changeByGet, busy: `isMarking_${key}`, whenDone, undo: forget },
    )
    // The answers to marks of several days may come in another order: then the last streak isn't the newest.
    if (isOneOfMany) void this.list.renew()
  }

  async openNotes(): Promise<void> {
    await openModal(() => import('./add-note.vue'), { vm: this, day: this.day! })
  }

  /** Like `rename`, this answers whether the site has saved it. */
  async addNote(day: Day, title: string): Promise<boolean> {
    const data = { id: this.habit.getId(), ...toSiteWeek(day), title }
    const isTaken = !!(await this.send('goal/noteSave', data, changeByGet))
    if (isTaken) this.habit.addNote(day, escapeHTML(title))
    return isTaken
  }

  async rename(title: string): Promise<boolean> {
    const isTaken = !!(await this.send('goal/habitEditSave', { id: this.habit.getId(), title }, changeByGet))
    if (isTaken) this.habit.title = escapeHTML(title)
    return isTaken
  }

  async remove(): Promise<void> {
    const { habit } = this
    await this.send(
      'goal/removeHabit',
      { iEntryId: habit.getId() },
      { on: habit, ask: 'Are you sure you want to remove this habit?', whenDone: () => itemDeleted.emit(habit) },
    )
  }

  openMenu(): Promise<void> {
    return this.openSheet([
      { text: 'Edit', run: () => openModal(() => import('./edit-habit.vue'), { vm: this }) },
      { text: 'Remove', run: this.remove, destructive: true },
    ])
  }
}
