import { markRaw } from 'vue'
import { BaseController } from '@/global/base/base-controller'
import { itemDeleted } from '@/global/base/item/item-events'
import { openModal } from '@/global/dialog/overlay'
import type { Reply } from '@/global/request/reply'
import { changeByGet } from '@/global/request/send'
import { escapeHTML } from '@/global/text/markup'
import { type Day, getToday, type MonthsSinceYear0, toDayKey, toMonthsSinceYear0, toWeekDate } from './days'
import type { Habit, HabitStatus } from './habit'
import type { Habits } from './habits'

/** The controller of a habit in the list: its calendar, with marks and notes for each day. */
export class HabitRow extends BaseController {
  isOpen = false
  /** The shown month relative to the current one: -1 is the last month. */
  private monthOffset = 0
  /** The day on which the calendar was last opened. On a new day, it opens with the current month again. */
  private openedOn = toDayKey(getToday())
  /** The selected day, whose notes are shown. */
  day?: Day
  /** The menu for marking the selected day is open. */
  isMenuOpen = false
  /** The marks that the site hasn't confirmed yet, in the order of the taps. */
  private pendingMarks: { dayKey: string; status: HabitStatus }[] = []

  constructor(
    readonly habit: Habit,
    readonly list: Habits,
  ) {
    super()
  }

  /** The shown month. Not stored, because a new month may begin while the row is open. */
  get month(): MonthsSinceYear0 {
    return toMonthsSinceYear0(getToday()) + this.monthOffset
  }

  /** Opens or closes the calendar. */
  toggleCalendar(): void {
    this.isMenuOpen = false
    this.isOpen = !this.isOpen
    const today = toDayKey(getToday())
    if (!this.isOpen || this.openedOn === today) return
    this.openedOn = today
    this.monthOffset = 0
  }

  changeMonth(months: number): void {
    this.monthOffset += months
  }

  openDayMenu(day: Day): void {
    this.day = day
    this.isMenuOpen = true
  }
  closeDayMenu(): void {
    this.isMenuOpen = false
  }

  private getPendingStatus(day: Day): HabitStatus | undefined {
    return this.pendingMarks.findLast(({ dayKey }) => dayKey === toDayKey(day))?.status
  }
  getStatus(day: Day): HabitStatus {
    return this.getPendingStatus(day) ?? this.habit.getStatus(day)
  }

  /** Shows the mark at once, and rolls it back if the site refuses it. `action` is the site's number for `status`. */
  async markChosenDay(action: number, status: HabitStatus): Promise<void> {
    this.isMenuOpen = false
    const chosenDay = this.day!
    const dayKey = toDayKey(chosenDay)
    if (this.getPendingStatus(chosenDay) === status) return
    const wereMarksPending = this.pendingMarks.length > 0
    // Not reactive, because `clearMark` has to find the same object in the list.
    const mark = markRaw({ dayKey, status })
    this.pendingMarks.push(mark)
    const clearMark = () => {
      this.pendingMarks = this.pendingMarks.filter(other => other !== mark)
    }
    const onSuccess = ({ streak }: Reply) => {
      this.habit.streak = streak ?? this.habit.streak
      this.habit.setStatus(chosenDay, status)
      clearMark()
    }
    const { day: weekday, week, year } = toWeekDate(chosenDay)
    await this.send(
      'goal/habitDo',
      { id: this.habit.getId(), day: weekday, action, week_id: week, year },
      // With this `busyField`, only marks of the same day wait for each other.
      { ...changeByGet, record: this.habit, busyField: `isMarking_${dayKey}`, onSuccess, undo: clearMark },
    )
    // If several days are marked at once, the replies may arrive out of order, and the last streak received may be an
    // old one. So the list is loaded again, unless that has happened since the last mark.
    if (wereMarksPending) void this.list.reloadIfOutdated()
  }

  async openNewNote(): Promise<void> {
    await openModal(() => import('./add-note.vue'), { vm: this, day: this.day! })
  }

  /** Returns true once the site has saved the note. */
  async addNote(day: Day, note: string): Promise<boolean> {
    const data = { id: this.habit.getId(), ...toWeekDate(day), title: note }
    const isSaved = !!(await this.send('goal/noteSave', data, { ...changeByGet, record: this.habit }))
    // The site sends notes as HTML, so this one is kept as HTML, too.
    if (isSaved) this.habit.addNote(day, escapeHTML(note))
    return isSaved
  }

  /** Returns true once the site has saved the title. */
  async renameHabit(title: string): Promise<boolean> {
    const { habit } = this
    const options = { ...changeByGet, record: habit }
    const isSaved = !!(await this.send('goal/habitEditSave', { id: habit.getId(), title }, options))
    if (isSaved) habit.title = escapeHTML(title)
    return isSaved
  }

  /** Deletes the habit after a question. */
  async deleteHabit(): Promise<void> {
    const { habit } = this
    await this.send(
      'goal/removeHabit',
      { iEntryId: habit.getId() },
      { record: habit, ask: 'Are you sure you want to remove this habit?', onSuccess: () => itemDeleted.emit(habit) },
    )
  }

  openHabitMenu(): Promise<void> {
    return this.openSheet([
      { text: 'Edit', run: () => openModal(() => import('./edit-habit.vue'), { vm: this }) },
      { text: 'Remove', run: this.deleteHabit, destructive: true },
    ])
  }
}
