import { refuse, type Site, type SitePart } from './site.ts'

export interface SiteTask {
  id: number
  title: string
  /** "2027-03-05", or empty for a task without a day. */
  day: string
  is_completed: 0 | 1
  iAdopt: 0 | 1
  iCheckUndo: 0 | 1
  iAllowUndo: 0 | 1
  /** The members of the team who take it on. */
  assigned: number[]
}

export interface SiteGoal {
  id: number
  title: string
  /** When it is to be reached, "2027-03-05". */
  day: string
  photo: string
  owner: number
  members: number[]
  /** A goal of a team. */
  iTeamId: number
  iAdopt: 0 | 1
  bAllowComment: boolean
  partners: { iUserId: number; checked: boolean }[]
  tasks: SiteTask[]
}

const toIsoDay = (date: Date) =>
  [date.getFullYear(), date.getMonth() + 1, date.getDate()].map(part => String(part).padStart(2, '0')).join('-')

/** A day so many days from today. */
export function dayFromNow(days: number): string {
  const date = new Date()
  date.setDate(date.getDate() + days)
  return toIsoDay(date)
}

/** "2027-3-5" or "03/05/2027", as the forms write it. */
const readDay = (text: string) => {
  const [year, month, day] = /^\d{4}-/.test(text) ? text.split('-') : text.replace(/(.+)\/(\d{4})/, '$2/$1').split('/')
  return new Date(Number(year), Number(month) - 1, Number(day))
}

/** "Mar 5, 2027" */
export const showDay = (day: string): string =>
  day && readDay(day).toLocaleDateString('en-US', { month: 'short', day: 'numeric', year: 'numeric' })

/** Tasks as [title, days from now, done]. */
type TaskSketch = [title: string, days: number | undefined, done?: 1, more?: Partial<SiteTask>]

const longTitle =
  'Write down every single thing that I would like to be able to do by the end of next summer, from the smallest to the one that frightens me, and read the list aloud once a week'

const sketches: [id: number, goal: Partial<SiteGoal>, tasks: TaskSketch[]][] = [
  [
    7,
    {
      title: 'Run a half marathon in spring',
      day: dayFromNow(111),
      partners: [2, 4, 11].map((iUserId, i) => ({ iUserId, checked: i < 2 })),
    },
    [
      ['Buy running shoes', -84, 1],
      ['First 5 km', -49, 1],
      ['Three runs a week for a month', -14, 1],
      ['First 10 km without a break', 9],
      ['Sign up for the race', 20],
      ['Easy week before the race', 104],
      ['Ask Ana &amp; Marco to come along', undefined],
    ],
  ],
  [
    8,
    { title: 'Learn <b>Portuguese</b>', day: dayFromNow(12), partners: [{ iUserId: 3, checked: true }] },
    [
      ['Finish lesson 12 and repeat the irregular verbs of the last four lessons', -120, 1],
      ['Read a children’s book', -75, 1],
      ['Watch a film without subtitles', -30, 1],
      ['Talk with Tomás for half an hour', 3],
    ],
  ],
  [
    9,
    { title: 'Plant a garden behind the school', day: dayFromNow(130), iTeamId: 1, members: [1, 2, 3, 5, 8, 11] },
    [
      ['Ask the town for the ground', -40, 1, { assigned: [1] }],
      ['Draw the beds', -6, undefined, { assigned: [2, 11] }],
      ['Collect seeds', 34],
      ['Build the fence', 60],
    ],
  ],
  [
    10,
    { title: 'Sail around the island', owner: 5, members: [5], day: dayFromNow(200) },
    [
      ['Refresh the licence', -12, 1],
      ['Borrow a boat', 50],
    ],
  ],
  [
    11,
    { title: 'Sleep well in four weeks', iAdopt: 1, day: dayFromNow(14) },
    [
      ['No screens after ten', -20, 1, { iAdopt: 1, iCheckUndo: 1, iAllowUndo: 1 }],
      ['Keep one hour for going to bed', -13, 1, { iAdopt: 1, iCheckUndo: 1 }],
      ['Walk for half an hour a day', 1, undefined, { iAdopt: 1 }],
      ['Look back at the four weeks', 14, undefined, { iAdopt: 1 }],
    ],
  ],
  [
    13,
    { title: 'Read twelve books together', owner: 2, members: [2, 1, 4], iTeamId: 2, day: dayFromNow(240) },
    [
      ['Each of us names four books', -60, 1, { assigned: [2, 1, 4] }],
      ['Meet about the first one', -25, 1],
      ['Meet about the second one', 6, undefined, { assigned: [1] }],
    ],
  ],
  [12, { title: longTitle, bAllowComment: false }, []],
]

const makeGoals = (newId: () => number): SiteGoal[] =>
  sketches.map(([id, goal, tasks]) => ({
    id,
    title: '',
    day: '',
    photo: `/picture/goal-${id}.svg`,
    owner: 1,
    members: [1],
    iTeamId: 0,
    iAdopt: 0,
    bAllowComment: true,
    partners: [],
    ...structuredClone(goal),
    tasks: tasks.map(([title, days, done, more]) => ({
      ...makeTask(newId(), title, days === undefined ? '' : dayFromNow(days)),
      is_completed: done ?? 0,
      ...more,
    })),
  }))

const makeTask = (id: number, title: string, day: string): SiteTask => ({
  id,
  title,
  day,
  is_completed: 0,
  iAdopt: 0,
  iCheckUndo: 0,
  iAllowUndo: 0,
  assigned: [],
})

const kept = new WeakMap<Site, SiteGoal[]>()

/** The goals of a site, the same records for every package that shows them. */
export function goalsOf(site: Site): SiteGoal[] {
  if (!kept.has(site)) kept.set(site, makeGoals(site.newId))
  return kept.get(site)!
}

/** How far a goal has come, in the fields that every request gives it. */
export function completionOf({ tasks }: SiteGoal) {
  const percent = Math.round((100 * tasks.filter(task => task.is_completed).length) / (tasks.length || 1))
  return { iCompletionShow: `${percent}%`, iCompletion: `${percent}%`, iCompletionDegree: Math.ceil(percent / 25) }
}

const showTask = (task: SiteTask) => ({ ...task, deadline_txt: showDay(task.day) })

const goal: SitePart = site => {
  const goals = goalsOf(site)
  type Data = Record<string, any>
  const find = (data: Data) => goals.find(({ id }) => id === Number(data.iGoalId))
  const findTask = (id: unknown) => goals.flatMap(({ tasks }) => tasks).find(task => task.id === Number(id))
  const sort = (tasks: SiteTask[]) => tasks.sort((a, b) => (a.day || '9').localeCompare(b.day || '9'))

  /** Requests about a goal or a task that there isn't are refused alike. */
  const withGoal =
    (run: (goal: SiteGoal, data: Data, me: number) => unknown) => (call: { data: Data; me: { iUserId: number } }) => {
      const found = find(call.data)
      return found ? run(found, call.data, call.me.iUserId) : refuse('This goal can not be found.')
    }
  const withTask =
    (run: (task: SiteTask, data: Data, goal: SiteGoal) => unknown) =>
    ({ data }: { data: Data }) => {
      const task = findTask(data.iMilestoneId ?? data.item_id)
      return task
        ? run(
            task,
            data,
            goals.find(({ tasks }) => tasks.includes(task))!,
          )
        : refuse('This task can not be found.')
    }
  const drop = <T>(list: T[], item: T) => void list.splice(list.indexOf(item), 1)

  return {
    requests: {
      'goal/goalItem': withGoal((goal, _data, me) => {
        const [year, month, day] = goal.day.split('-').map(Number)
        const isOwner = goal.owner === me
        return {
          id: goal.id,
          title: goal.title,
          photo: goal.photo,
          ...(year && { year, month, day }),
          fields: [],
          ...completionOf(goal),
          milestones: goal.tasks.map(showTask),
          is_owner: isOwner,
          isMember: goal.members.includes(me),
          canEdit: isOwner,
          is_team: !!goal.iTeamId,
          iTeamId: goal.iTeamId,
          sType: goal.iTeamId ? 'group' : 'individual',
          iAdopt: goal.iAdopt,
          iTemplate: 0,
          bAllowComment: goal.bAllowComment,
          partners: goal.partners.map(partner => {
            const { sTitle, imgIcon } = site.member(partner.iUserId)!
            return { ...partner, sTitle, imgIcon }
          }),
        }
      }),
      'goal/goalDelete': withGoal(goal => drop(goals, goal)),
      'goal/memberLeave': withGoal((goal, _data, me) => drop(goal.members, me)),
      'goal/shareWithRallyon': withGoal(() => ({})),
      'goal/updatePartnerGoal': withGoal(({ partners }, { iUserId, bChecked }) => {
        partners.find(partner => partner.iUserId === Number(iUserId))!.checked = bChecked
      }),
      'goal/taskAdd': withGoal((goal, { sTitle, sDeadline }) => {
        const task = makeTask(site.newId(), sTitle, toIsoDay(readDay(sDeadline)))
        goal.tasks.push(task)
        sort(goal.tasks)
        return { data: showTask(task) }
      }),
      'goal/taskDelete': withTask((task, _data, { tasks }) => drop(tasks, task)),
      'goal/milestoneItem': withTask((task, _data, goal) => ({ ...showTask(task), bCanComment: goal.bAllowComment })),
      'goal/milestoneGet': withTask(({ title, day, ...task }) => {
        const [year, month, date] = day.split('-').map(Number)
        return { ...task, sTitle: title, sDeadline: day, year: year || '', month: month || '', day: date || '' }
      }),
      'goal/taskEdit': withTask((task, { sTitle, sDeadline }, { tasks }) => {
        Object.assign(task, { title: sTitle, day: toIsoDay(readDay(sDeadline)) })
        sort(tasks)
      }),
      'goal/milestoneTaskGet': withTask((task, _data, { members }) => ({
        aMembers: members.map(id => ({
          user_id: id,
          user_title: site.member(id)!.sTitle,
          is_assigned: task.assigned.includes(id) ? 1 : 0,
        })),
      })),
      'goal/memberAssign': withTask((task, { iUserId, iAssigned }) => {
        const others = task.assigned.filter(id => id !== Number(iUserId))
        task.assigned = iAssigned ? [...others, Number(iUserId)] : others
      }),
      'goal/doCompleteMilestoneGoal': withTask((task, { status }, goal) => {
        task.is_completed = status === 'complete' ? 1 : 0
        const { iCompletionShow, iCompletion } = completionOf(goal)
        return { ...showTask(task), iCompletionShow, iCompletion, miles: [] }
      }),
    },
  }
}

export default goal
