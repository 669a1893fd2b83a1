import { dayFromNow, formatDay } from './days.ts'
import { perSite } from './per-site.ts'

export interface SiteTask {
  id: number
  title: string
  /** The due date, such as "2027-03-05". Empty for a task without one. */
  day: string
  is_completed: 0 | 1
  iAdopt: 0 | 1
  iCheckUndo: 0 | 1
  iAllowUndo: 0 | 1
  /** The ids of the team members who are to do this task. */
  assigned: number[]
}

export interface SiteGoal {
  id: number
  title: string
  /** The due date, such as "2027-03-05". */
  day: string
  photo: string
  owner: number
  members: number[]
  /** The team that the goal belongs to, or 0. */
  iTeamId: number
  /** Only some members of the team can see the goal. */
  isPrivate: boolean
  iAdopt: 0 | 1
  bAllowComment: boolean
  partners: { iUserId: number; checked: boolean }[]
  tasks: SiteTask[]
}

type TaskSketch = [title: string, daysFromNow: number | undefined, done?: 1, more?: Partial<SiteTask>]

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
    {
      title: 'Sail around the island',
      owner: 5,
      members: [5],
      day: dayFromNow(200),
      partners: [{ iUserId: 1, checked: true }],
    },
    [
      ['Refresh the licence', -12, 1],
      ['Borrow a boat', 50],
    ],
  ],
  [
    11,
    {
      title: 'Sleep well in four weeks',
      iAdopt: 1,
      day: dayFromNow(14),
      partners: [{ iUserId: 2, checked: false }],
    },
    [
      ['No screens after ten', -20, 1, { iAdopt: 1, iCheckUndo: 1, iAllowUndo: 1 }],
      ['Keep one hour for going to bed', -13, 1, { iAdopt: 1, iCheckUndo: 1 }],
      ['Walk for half an hour a day', 1, undefined, { iAdopt: 1 }],
      ['Leave the phone in the kitchen at night &amp; read instead', 4, undefined, { iAdopt: 1 }],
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
  [
    14,
    { title: 'Sell 200 seedlings at the spring market', owner: 3, members: [3, 5, 8], iTeamId: 1, day: dayFromNow(95) },
    [
      ['Reserve a stall', -30, 1],
      ['Fill the trays', -3, 1],
      ['Paint the signs', 2],
      ['Find four people for the morning shift', 5],
    ],
  ],
  [12, { title: longTitle, photo: '', bAllowComment: false }, []],
]

export const makeGoal = (id: number, goal: Partial<SiteGoal>): SiteGoal => ({
  id,
  title: '',
  day: '',
  photo: `/picture/goal-${id}.svg`,
  owner: 1,
  members: [goal.owner ?? 1],
  iTeamId: 0,
  isPrivate: false,
  iAdopt: 0,
  bAllowComment: true,
  partners: [],
  tasks: [],
  ...structuredClone(goal),
})

const makeSampleGoals = (): SiteGoal[] =>
  sketches.map(([id, goal, tasks]) => ({
    ...makeGoal(id, goal),
    // The id of a task consists of the goal's id and the task's number: 74 is the fourth task of goal 7. Notifications and
    // sample addresses use these ids.
    tasks: tasks.map(([title, days, done, more], i) => ({
      ...makeTask(Number(`${id}${i + 1}`), title, days === undefined ? '' : dayFromNow(days)),
      is_completed: done ?? 0,
      ...more,
    })),
  }))

export const makeTask = (id: number, title: string, day: string): SiteTask => ({
  id,
  title,
  day,
  is_completed: 0,
  iAdopt: 0,
  iCheckUndo: 0,
  iAllowUndo: 0,
  assigned: [],
})

/** The goals of a site. All files in `site/answers/` share these records, so each sees what the others change. */
export const goalsOf = perSite(makeSampleGoals)

/** Returns the progress of a goal, in the fields that all responses with goals have. */
export function serializeCompletion({ tasks }: SiteGoal) {
  const percent = Math.round((100 * tasks.filter(task => task.is_completed).length) / (tasks.length || 1))
  return { iCompletionShow: `${percent}%`, iCompletion: `${percent}%`, iCompletionDegree: Math.ceil(percent / 25) }
}

/** Returns a goal as a row of a list. */
export const serializeGoal = (goal: SiteGoal) => ({
  id: goal.id,
  sTitle: goal.title,
  sPhotoUrl: goal.photo,
  sDateTime: formatDay(goal.day),
  ...serializeCompletion(goal),
})

/** Returns the tasks that are due within a week before or after today, as rows. */
export const getDueTasks = (goals: SiteGoal[]) =>
  goals
    .flatMap(goal => goal.tasks.map(task => ({ goal, task })))
    .filter(({ task: { day } }) => day > dayFromNow(-7) && day < dayFromNow(7))
    .sort((a, b) => a.task.day.localeCompare(b.task.day))
    .map(({ goal, task }) => ({
      iId: goal.id,
      iMileId: task.id,
      sMileTitle: task.title,
      deadline_txt: formatDay(task.day),
      is_completed: task.is_completed,
    }))
