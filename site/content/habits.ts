import { daysAgo } from './days.ts'
import { perSite } from './per-site.ts'

/** The possible states of a habit on a day. The app sets one by its index in this list. */
export const statuses = ['new', 'done', 'canceled', 'skiped'] as const
type Status = (typeof statuses)[number]

export interface SiteHabit {
  id: number
  title: string
  owner: number
  iTimeStamp: number
  /** The state of each day, by keys such as "5_3_2027". */
  days: Record<string, Status>
  notes: Record<string, string[]>
  sPhotoUrl: string
}

const getPastDate = (daysBack: number) => {
  const date = new Date()
  date.setDate(date.getDate() - daysBack)
  return date
}
const toDayKey = (date: Date) => [date.getDate(), date.getMonth() + 1, date.getFullYear()].join('_')

/**
 * Creates the states of a habit on the last 100 days. Most days are "done". About one in `missedEvery` is missed
 * ("canceled"), and another one skipped on purpose ("skiped"). If `missedEvery` is 0, there are no states yet.
 */
const makePastDays = (missedEvery: number): SiteHabit['days'] =>
  Object.fromEntries(
    Array.from({ length: missedEvery && 100 }, (_, i) => {
      const rest = (i * 7 + 3) % missedEvery
      return [toDayKey(getPastDate(i + 1)), i && !rest ? 'canceled' : rest === 5 ? 'skiped' : 'done']
    }),
  )

type Sketch = [title: string, every: number, note?: string, owner?: number]

const sketches: Sketch[] = [
  ['Ten minutes of stretching', 9],
  ['Read before sleeping', 17, 'Two chapters tonight, phone in the kitchen.'],
  ['A glass of water after waking up', 41],
  ['No phone at the table', 0],
  ['Write down three things that I’m grateful for, and one that I’d like to do another way tomorrow', 23],
  ['Walk to work', 13, '', 2],
  ['Tea &amp; a page of the diary', 13, '', 2],
  ['Cold water for half a minute', 13, '', 2],
  ['Ten slow minutes before breakfast', 0, '', 6],
  ['Shoes beside the door', 0, '', 6],
  ['One day of rest, whatever the plan says', 0, '', 6],
]

export const makeHabit = (id: number, title: string, owner: number): SiteHabit => ({
  id,
  title,
  owner,
  iTimeStamp: daysAgo(0) - 60,
  days: {},
  notes: {},
  sPhotoUrl: '',
})

/** The habits of a site. The habit tracker and the planner share these records. */
export const habitsOf = perSite(() =>
  sketches.map(([title, every, note, owner = 1], i) => ({
    ...makeHabit(401 + i, title, owner),
    iTimeStamp: daysAgo(i) - 600,
    days: makePastDays(every),
    notes: note ? { [toDayKey(getPastDate(1))]: [note] } : {},
    sPhotoUrl: `/picture/habit-${i}.svg`,
  })),
)

export const getTodayKey = () => toDayKey(new Date())

/**
 * Returns the number of days in a row on which the habit was done. Skipped days don't count, but don't end the streak
 * either. Today doesn't end it as long as the member can still do the habit.
 */
export function countStreakDays({ days }: SiteHabit): number {
  const getStatus = (daysBack: number) => days[toDayKey(getPastDate(daysBack))] ?? 'new'
  let streak = 0
  for (let back = getStatus(0) === 'new' ? 1 : 0; ['done', 'skiped'].includes(getStatus(back)); back++)
    if (getStatus(back) === 'done') streak++
  return streak
}
