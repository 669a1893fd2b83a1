import { countStreakDays, habitsOf, makeHabit, type SiteHabit, statuses } from '../../content/habits.ts'
import { drop, getPage, refuse, requireItem, type SitePart, toMarkup } from '../../site.ts'

/**
 * Converts the weekday, week and year of a request to the key of that day, such as "5_3_2027". Weeks begin on Sundays, and
 * week 1 is the one with 1 January.
 */
function readDayKey({ day, week_id, week = week_id, year }: Record<string, any>): string {
  const first = new Date(Date.UTC(year, 0, 1)).getUTCDay()
  const date = new Date(Date.UTC(year, 0, 1 - first + (week - 1) * 7 + Number(day)))
  return [date.getUTCDate(), date.getUTCMonth() + 1, date.getUTCFullYear()].join('_')
}

/** Adds a prefix to the keys of an object. Like the site, it returns an empty array in place of an empty object. */
const prefixKeys = (prefix: string, days: object) => {
  const entries = Object.entries(days).map(([day, value]) => [`${prefix}_${day}`, value])
  return entries.length ? Object.fromEntries(entries) : []
}

const serializeHabit = (habit: SiteHabit) => ({
  id: habit.id,
  title: habit.title,
  streak: countStreakDays(habit),
  weekMaps: prefixKeys(`habit_${habit.id}`, habit.days),
  notes: prefixKeys(`note_${habit.id}`, habit.notes),
  sPhotoUrl: habit.sPhotoUrl,
})

const habit: SitePart = site => {
  const habits = habitsOf(site)
  const withHabit = requireItem(({ id, iEntryId = id }) => habits.find(habit => habit.id === Number(iEntryId)))

  return {
    requests: {
      'goal/habitFetch': ({ data, me }) => {
        const owner = Number(data.iUserId) || me.iUserId
        return getPage(
          habits.filter(habit => habit.owner === owner),
          data.iPage,
          data.iLimit,
        ).map(serializeHabit)
      },
      'goal/habitAdd': ({ data: { title }, files, me }) => {
        if (!title) return refuse('Please enter a title.')
        const habit = makeHabit(site.newId(), toMarkup(title), me.iUserId)
        habit.sPhotoUrl = files[0]?.url ?? ''
        habits.unshift(habit)
        return { data: serializeHabit(habit) }
      },
      'goal/habitDo': withHabit((habit, { data }) => {
        habit.days[readDayKey(data)] = statuses[data.action as 1]
        return { streak: countStreakDays(habit) }
      }),
      'goal/noteSave': withHabit(({ notes }, { data }) => {
        const day = readDayKey(data)
        notes[day] = [data.title, ...(notes[day] ?? [])]
      }),
      'goal/habitEditSave': withHabit((habit, { data }) => void (habit.title = toMarkup(data.title))),
      'goal/removeHabit': withHabit(habit => drop(habits, habit)),
    },
  }
}

export default habit
