import { habitsOf, makeHabit, type SiteHabit, statuses, streakOf } from '../../content/habits.ts'
import { about, drop, page, refuse, type SitePart, toMarkup } from '../../site.ts'

/** The day that a weekday, a week and a year stand for, as "5_3_2027". Week 1 has 1 January, and begins on a Sunday. */
function readWeek({ day, week_id, week = week_id, year }: Record<string, any>): string {
  const first = new Date(Date.UTC(year, 0, 1)).getUTCDay()
  const date = new Date(Date.UTC(year, 0, 1 - first + (week - 1) * 7 + Number(day)))
  return [date.getUTCDate(), date.getUTCMonth() + 1, date.getUTCFullYear()].join('_')
}

/** Without an entry the site sends a list, where a map is meant. */
const toMap = (name: string, map: object) => {
  const entries = Object.entries(map).map(([day, value]) => [`${name}_${day}`, value])
  return entries.length ? Object.fromEntries(entries) : []
}

const show = (habit: SiteHabit) => ({
  id: habit.id,
  title: habit.title,
  streak: streakOf(habit),
  weekMaps: toMap(`habit_${habit.id}`, habit.days),
  notes: toMap(`note_${habit.id}`, habit.notes),
  sPhotoUrl: habit.sPhotoUrl,
})

const habit: SitePart = site => {
  const habits = habitsOf(site)
  const withHabit = about(({ id, iEntryId = id }) => habits.find(habit => habit.id === Number(iEntryId)))

  return {
    requests: {
      'goal/habitFetch': ({ data, me }) => {
        const owner = Number(data.iUserId) || me.iUserId
        return page(
          habits.filter(habit => habit.owner === owner),
          data.iPage,
          data.iLimit,
        ).map(show)
      },
      'goal/habitAdd': ({ data: { title }, files, me }) => {
        if (!title) return refuse('Please enter a title.')
        const habit = makeHabit(site.newId(), toMarkup(title), me.iUserId)
        habit.sPhotoUrl = files[0]?.url ?? ''
        habits.unshift(habit)
        return { data: show(habit) }
      },
      'goal/habitDo': withHabit((habit, { data }) => {
        habit.days[readWeek(data)] = statuses[data.action as 1]
        return { streak: streakOf(habit) }
      }),
      'goal/noteSave': withHabit(({ notes }, { data }) => {
        const day = readWeek(data)
        notes[day] = [data.title, ...(notes[day] ?? [])]
      }),
      'goal/habitEditSave': withHabit((habit, { data }) => void (habit.title = toMarkup(data.title))),
      'goal/removeHabit': withHabit(habit => drop(habits, habit)),
    },
  }
}

export default habit
