import { dayFromNow, goalsOf, showDay } from './goal.ts'
import { daysAgo, now, page, refuse, type SitePart } from './site.ts'

interface Entry {
  iId: number
  sTitle: string
  iTimeStamp: number
  isDone: boolean
  /** "2027-03-05T17:00:00" */
  reminder?: string
}

const longTitle =
  'Call Ana about the weekend and ask whether she still has the small tent, the cooker and the map of the northern valleys'

const makeEntries = (newId: () => number, titles: string[]): Entry[] =>
  titles.map((sTitle, i) => ({ iId: newId(), sTitle, iTimeStamp: daysAgo(i) - 600, isDone: false }))

/** "today", "in 3 days", "6 days ago" */
function showDue(day: string): string {
  const days = Math.round((Date.parse(day) - Date.parse(dayFromNow(0))) / 86_400_000)
  const near = { '-1': 'yesterday', 0: 'today', 1: 'tomorrow' }[days]
  return near ?? (days > 0 ? `in ${days} days` : `${-days} days ago`)
}

const showReminder = (reminder?: string) =>
  reminder
    ? {
        remindTime: `${showDue(reminder.slice(0, 10))} ${reminder.slice(11, 16)}`.replace(/^./, c => c.toUpperCase()),
        bExpired: new Date(reminder) < new Date(),
      }
    : { remindTime: false, bExpired: false }

const planner: SitePart = site => {
  const todos = makeEntries(site.newId, ['Buy running shoes', longTitle, 'Water the plants', 'Tea &amp; cake for Léa'])
  const habits = makeEntries(site.newId, ['Ten minutes of stretching', 'Read before sleeping'])
  todos[0]!.reminder = `${dayFromNow(1)}T17:00:00`
  todos[2]!.reminder = `${dayFromNow(-1)}T09:00:00`

  const showTodo = ({ isDone: _, reminder, ...todo }: Entry) => ({
    ...todo,
    sType: 'goal_todo',
    sTypeTitle: 'To-do',
    ...showReminder(reminder),
  })
  const showHabit = ({ isDone: _, ...habit }: Entry) => ({ ...habit, sType: 'habit', sTypeTitle: 'Habit' })
  const showTasks = (me: number) =>
    goalsOf(site)
      .filter(({ members }) => members.includes(me))
      .flatMap(goal =>
        goal.tasks
          .filter(({ day }) => day && day > dayFromNow(-7) && day < dayFromNow(10))
          .map(task => ({
            iId: task.id,
            sType: 'goal_milestone',
            sTypeTitle: goal.title,
            sTitle: task.title,
            dayExpireComplete: showDue(task.day),
            iGoalId: goal.id,
            iTeam: goal.iTeamId ? 1 : 0,
            isDone: !!task.is_completed,
          })),
      )

  /** The kinds in turn. What is done keeps its place, so that nothing else moves to another page for it. */
  function getWeek(me: number) {
    const kinds = [
      todos.map(todo => ({ isDone: todo.isDone, row: showTodo(todo) })),
      showTasks(me).map(({ isDone, ...row }) => ({ isDone, row })),
      habits.map(habit => ({ isDone: habit.isDone, row: showHabit(habit) })),
    ]
    const length = Math.max(...kinds.map(kind => kind.length))
    return Array.from({ length }, (_, i) => kinds.flatMap(kind => kind[i] ?? []))
      .flat()
      .filter(({ isDone }) => !isDone)
      .map(({ row }) => row)
  }

  const change =
    (run: (entry: Entry, data: Record<string, any>) => unknown) =>
    ({ data }: { data: Record<string, any> }) => {
      const entry = [...todos, ...habits].find(({ iId }) => iId === Number(data.item_id ?? data.iId ?? data.id))
      return entry ? run(entry, data) : refuse('This item can not be found.')
    }

  return {
    requests: {
      'goal/teamGoalFetch': () => [
        { iId: 1, sTitle: 'School garden', sBackgroundUrl: '/picture/team-1.svg' },
        { iId: 2, sTitle: 'Early birds &amp; night owls', sBackgroundUrl: '' },
      ],
      'goal/topGoalFetch': ({ data, me }) => page(getWeek(me.iUserId), data.iPage, data.iLimit),
      'goal/todoSave': ({ data }) => {
        let todo = todos.find(({ iId }) => iId === data.item_id)
        if (!todo) todos.unshift((todo = { iId: site.newId(), sTitle: '', iTimeStamp: now(), isDone: false }))
        todo.sTitle = data.title.replaceAll('&', '&amp;').replaceAll('<', '&lt;')
        return showTodo(todo)
      },
      'goal/formedit': change(({ iId, sTitle }) => ({
        iId,
        sTitle: sTitle.replaceAll('&lt;', '<').replaceAll('&amp;', '&'),
      })),
      'goal/todoDelete': change(todo => {
        todos.splice(todos.indexOf(todo), 1)
        return { iId: todo.iId }
      }),
      'goal/todoComplete': change(todo => void (todo.isDone = true)),
      'goal/removecompletetodo': change(todo => void (todo.isDone = false)),
      'goal/changeStatusHabit': change((habit, { status }) => {
        habit.isDone = status !== 'new'
        return { iId: habit.iId }
      }),
      'goal/todoReminderGet': change(({ reminder }) =>
        reminder ? { date: showDay(reminder.slice(0, 10)), time: reminder.slice(11) } : {},
      ),
      'goal/todoReminderSave': change((todo, { date, time }) => {
        todo.reminder = `${date}T${time}`
        return showReminder(todo.reminder)
      }),
      'goal/todoReminderCancel': change(todo => void (todo.reminder = undefined)),
    },
  }
}

export default planner
