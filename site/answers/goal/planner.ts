import { dayFromNow, daysAgo, formatDay, now } from '../../content/days.ts'
import { goalsOf, type SiteGoal, type SiteTask } from '../../content/goals.ts'
import { getTodayKey, habitsOf, type SiteHabit } from '../../content/habits.ts'
import { forSampleMember } from '../../content/per-site.ts'
import { drop, getPage, requireItem, type SitePart, toMarkup } from '../../site.ts'

interface Todo {
  iId: number
  sTitle: string
  iTimeStamp: number
  isDone: boolean
  /** When the member wants to be reminded, such as "2027-03-05T17:00:00". */
  reminder?: string
}

const longTitle =
  'Call Ana about the weekend and ask whether she still has the small tent, the cooker and the map of the northern valleys'

const makeSampleTodos = (newId: () => number) =>
  ['Buy running shoes', longTitle, 'Water the plants', 'Tea &amp; cake for Léa'].map((sTitle, i): Todo => ({
    iId: newId(),
    sTitle,
    iTimeStamp: daysAgo(i) - 600,
    isDone: false,
    reminder: [`${dayFromNow(1)}T17:00:00`, undefined, `${dayFromNow(-1)}T09:00:00`][i],
  }))

/** Describes a date in words, such as "today", "in 3 days" or "6 days ago". */
function formatDue(day: string): string {
  const days = Math.round((Date.parse(day) - Date.parse(dayFromNow(0))) / 86_400_000)
  const near = { '-1': 'yesterday', 0: 'today', 1: 'tomorrow' }[days]
  return near ?? (days > 0 ? `in ${days} days` : `${-days} days ago`)
}

const formatTime = (time: string) =>
  new Date(time).toLocaleTimeString('en-US', { hour: 'numeric', minute: '2-digit' }).replace(/\s/, ' ')

const serializeReminder = (reminder?: string) =>
  reminder
    ? {
        remindTime: `${formatDue(reminder.slice(0, 10))} ${formatTime(reminder)}`.replace(/^./, c => c.toUpperCase()),
        bExpired: new Date(reminder) < new Date(),
      }
    : { remindTime: false, bExpired: false }

const planner: SitePart = site => {
  const todos = forSampleMember(site, makeSampleTodos(site.newId))
  const habits = habitsOf(site)

  const serializeTodo = ({ isDone: _, reminder, ...todo }: Todo) => ({
    ...todo,
    sType: 'goal_todo',
    sTypeTitle: 'To-do',
    ...serializeReminder(reminder),
  })
  const serializeHabit = ({ id: iId, title: sTitle, iTimeStamp }: SiteHabit) => ({
    iId,
    sTitle,
    iTimeStamp,
    sType: 'habit',
    sTypeTitle: 'Habit',
  })
  const serializeTask = (goal: SiteGoal, { id: iId, title: sTitle, day }: SiteTask) => ({
    iId,
    sTitle,
    sType: 'goal_milestone',
    sTypeTitle: goal.title,
    dayExpireComplete: formatDue(day),
    iGoalId: goal.id,
    iTeam: goal.iTeamId ? 1 : 0,
  })

  const isDue = ({ day }: SiteTask) => day > dayFromNow(-7) && day < dayFromNow(10)
  const isUnmarkedToday = ({ days }: SiteHabit) => (days[getTodayKey()] ?? 'new') === 'new'

  /** Returns open to-dos, habits that are unmarked today, and open tasks due around today. To-dos without a reminder come first. */
  function getUnfinishedRows(me: number) {
    const openTodos = todos.filter(({ isDone }) => !isDone)
    const ownGoals = goalsOf(site).filter(({ members }) => members.includes(me))
    const openHabits = habits.filter(habit => habit.owner === me && isUnmarkedToday(habit))
    const rows = [
      ...openTodos.map(todo => ({ day: todo.reminder?.slice(0, 10) ?? '', row: serializeTodo(todo) })),
      ...ownGoals.flatMap(goal =>
        goal.tasks
          .filter(task => !task.is_completed && isDue(task))
          .map(task => ({ day: task.day, row: serializeTask(goal, task) })),
      ),
      ...openHabits.map(habit => ({ day: dayFromNow(0), row: serializeHabit(habit) })),
    ]
    return rows.sort((a, b) => a.day.localeCompare(b.day)).map(({ row }) => row)
  }

  const withTodo = requireItem(({ item_id, iId = item_id }) => todos.find(todo => todo.iId === Number(iId)))

  return {
    requests: {
      'goal/topGoalFetch': ({ data, me }) => getPage(getUnfinishedRows(me.iUserId), data.iPage, data.iLimit),
      'goal/todoSave': ({ data }) => {
        let todo = todos.find(({ iId }) => iId === data.item_id)
        if (!todo) todos.unshift((todo = { iId: site.newId(), sTitle: '', iTimeStamp: now(), isDone: false }))
        todo.sTitle = toMarkup(data.title)
        return serializeTodo(todo)
      },
      'goal/formedit': withTodo(({ iId, sTitle }) => ({ iId, sTitle })),
      'goal/todoDelete': withTodo(todo => {
        drop(todos, todo)
        return { iId: todo.iId }
      }),
      'goal/todoComplete': withTodo(todo => void (todo.isDone = true)),
      'goal/removecompletetodo': withTodo(todo => void (todo.isDone = false)),
      'goal/changeStatusHabit': requireItem(({ id }) => habits.find(habit => habit.id === Number(id)))(
        (habit, { data }) => {
          habit.days[getTodayKey()] = data.status
          return { iId: habit.id }
        },
      ),
      'goal/todoReminderGet': withTodo(({ reminder }) =>
        reminder ? { date: formatDay(reminder.slice(0, 10)), time: reminder.slice(11) } : {},
      ),
      'goal/todoReminderSave': withTodo((todo, { data }) => {
        todo.reminder = `${data.date}T${data.time}`
        return serializeReminder(todo.reminder)
      }),
      'goal/todoReminderCancel': withTodo(todo => void (todo.reminder = undefined)),
    },
  }
}

export default planner
