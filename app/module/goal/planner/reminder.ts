import dayjs, { type Dayjs } from 'dayjs'
import { BaseController } from '@/global/base/base-controller'
import { itemOutdated } from '@/global/base/item/item-events'
import { getReactiveNow } from '@/global/device/state'
import { pickDate, pickTime } from '@/global/dialog/date-picker'
import { readDay, readTime, formatDay, formatTime } from '@/global/text/dates'
import type { Reply } from '@/global/request/reply'
import type { SendOptions } from '@/global/request/send'
import { t } from '@/global/language/language'
import type { PlannerItem } from './planner-item'

const DAY = 'YYYY-MM-DD'

/** The days that the panel offers. Any other day can be picked from a calendar. */
export const getDayOptions = (today: Dayjs) => [
  { label: t('Today'), value: today.format(DAY) },
  { label: t('Tomorrow'), value: today.add(1, 'day').format(DAY) },
  { label: t('Next %s', today.format('dddd')), value: today.add(7, 'day').format(DAY) },
]

const times = [
  { label: 'Morning', value: '09:00' },
  { label: 'Afternoon', value: '13:00' },
  { label: 'Evening', value: '17:00' },
  { label: 'Night', value: '20:00' },
] as const

/** Returns the next of the `times`. If today's last one has passed, that's the first one of tomorrow. */
function suggestReminderTime(now: Dayjs) {
  const nextTime = times.find(({ value }) => value > now.format('HH:mm'))
  if (nextTime) return { day: now.format(DAY), time: nextTime.value }
  return { day: now.add(1, 'day').format(DAY), time: times[0].value }
}

/** For an iPhone, the site sends these three fields instead of `time`. Despite its name, `timezone` is "am" or "pm". */
function joinTime({ hour, minute, timezone }: Reply): string {
  if (hour === undefined) return ''
  const half = /^[ap]m$/i.test(timezone) ? timezone : ''
  return `${hour}:${String(minute ?? 0).padStart(2, '0')} ${half}`
}

/** Reads a saved reminder, or suggests a time if there is none. */
export function getInitialReminder(saved: Reply, now: Dayjs) {
  const suggested = suggestReminderTime(now)
  const time = String(saved.time || joinTime(saved)).trim()
  return {
    day: readDay(saved.date)?.format(DAY) ?? suggested.day,
    time: readTime(time) ?? suggested.time,
  }
}

/** The panel for a to-do's reminder: the day and the time at which the site reminds the member. */
export class Reminder extends BaseController {
  readonly times = times.map(({ label, value }) => ({ label: t(label), value }))
  /** What the member has chosen. Before that, the panel suggests the next suitable time, even if it stays open for days. */
  private chosen?: { day: string; time: string }
  /** After success, no message is shown. After a refusal, it's a short one without the site's reason. */
  private readonly sendOptions: SendOptions = {
    failText: 'Cannot save data',
    hidesReason: true,
    toastsRefusal: true,
    toast: false,
    isClosed: () => this.planner.closed,
  }

  constructor(
    private readonly item: PlannerItem,
    private readonly saved: Reply,
    /** The screen below the panel. As long as it's open, messages are shown, even if the panel has closed. */
    private readonly planner: BaseController,
    private readonly close: () => void,
  ) {
    super()
  }

  private get shown() {
    return this.chosen ?? getInitialReminder(this.saved, dayjs(getReactiveNow()))
  }
  get day(): string {
    return this.shown.day
  }
  set day(day: string) {
    this.chosen = { ...this.shown, day }
  }
  get time(): string {
    return this.shown.time
  }
  set time(time: string) {
    // A new time for an overdue to-do is meant for today. On the old day, the reminder would be in the past, and never come.
    const today = dayjs(getReactiveNow()).format(DAY)
    const day = this.day < today ? today : this.day
    this.chosen = { day, time }
  }

  get days() {
    return getDayOptions(dayjs(getReactiveNow()))
  }
  get dayText(): string {
    return formatDay(this.day)
  }
  get timeText(): string {
    return formatTime(this.time)
  }

  async pickDay(): Promise<void> {
    this.day = (await pickDate({ value: this.day, title: t('Due Date'), format: DAY })) || this.day
  }
  async pickTime(): Promise<void> {
    const picked = await pickTime({ value: this.time, title: t('Due Time'), format: 'HH:mm' })
    if (picked) this.time = picked
  }

  /** Saves the reminder on the site, then closes the panel. */
  async saveReminder(): Promise<void> {
    const data = { iId: this.item.iId, date: this.day, time: this.time + ':00' }
    const reply = await this.send('goal/todoReminderSave', data, this.sendOptions)
    if (!reply) return
    this.updateItem(reply.remindTime, reply.bExpired)
    this.close()
    // If the reply lacks the time, the planner loads the item again.
    if (!reply.remindTime) itemOutdated.emit(this.item)
  }

  /** Removes the reminder on the site, then closes the panel. */
  async cancelReminder(): Promise<void> {
    const data = { iId: this.item.iId }
    const reply = await this.send('goal/todoReminderCancel', data, { ...this.sendOptions, replyNeeds: 'nothing' })
    if (!reply) return
    this.updateItem(false, false)
    // Without a time, the row also hides its bell.
    this.item.time = undefined
    this.close()
  }

  /** Shows the new reminder in the planner's row. */
  private updateItem(remindTime: PlannerItem['remindTime'], bExpired: PlannerItem['bExpired']): void {
    Object.assign(this.item, { remindTime, bExpired })
  }
}
