import { dayFromNow } from './days.ts'
import { teamCategories } from './teams.ts'

/** What goals are about, for one's own and for those of teams. */
export const categories = {
  personal: [
    { id: 11, title: 'Health &amp; Fitness' },
    { id: 12, title: 'Career' },
    { id: 13, title: 'Relationships' },
    { id: 14, title: 'Money' },
  ],
  team: teamCategories,
}

/** A ready-made goal ("Goal Map") that members adopt. */
export interface SitePlan {
  id: number
  title: string
  photo: string
  summary: string
  /** The mentor who made it. */
  owner: number
  iAdoptCount: number
  aCategoryId: { individual?: number[]; group?: number[] }
  /** Titles, and how many days after its beginning a task is due. */
  tasks: [title: string, days: number][]
}

export const plans: SitePlan[] = [
  {
    id: 501,
    title: 'From the sofa to 5 km',
    photo: '/picture/plan-501.svg',
    summary: 'Eight weeks, three easy runs a week, and nobody is left behind.',
    owner: 6,
    iAdoptCount: 1284,
    aCategoryId: { individual: [11] },
    tasks: [
      ['Buy shoes that fit', 3],
      ['Run &amp; walk for 20 minutes', 10],
      ['Run 3 km without a break', 35],
      ['Run 5 km', 56],
    ],
  },
  {
    id: 502,
    title: 'sleep well in four weeks',
    photo: '/picture/plan-502.svg',
    summary: '',
    owner: 9,
    iAdoptCount: 310,
    aCategoryId: { individual: [11, 13] },
    tasks: [
      ['No screens after ten', 7],
      ['Keep one hour for going to bed', 14],
      ['Look back at the four weeks', 28],
    ],
  },
  {
    id: 503,
    title: 'Ask for more money, and get it, without losing a night’s sleep over what your manager may say',
    photo: '',
    summary: 'Know what you are worth & say so.',
    owner: 11,
    iAdoptCount: 42,
    aCategoryId: { individual: [12, 14], group: [1] },
    tasks: [
      ['Write down what you have achieved', 5],
      ['Find out what others earn', 12],
      ['Ask for the talk', 20],
    ],
  },
  {
    id: 504,
    title: 'Win the league',
    photo: '/picture/plan-504.svg',
    summary: 'A season, match by match.',
    owner: 6,
    iAdoptCount: 95,
    aCategoryId: { group: [2, 1] },
    tasks: [
      ['Train together twice a week', 7],
      ['Play the first match', 21],
    ],
  },
  {
    id: 505,
    title: 'Just begin',
    photo: '/picture/plan-505.svg',
    summary: 'A goal whose tasks you find out together.',
    owner: 9,
    iAdoptCount: 7,
    aCategoryId: { group: [2] },
    tasks: [],
  },
]

/** The tasks of a plan that begins today. */
export const planTasks = ({ tasks }: SitePlan) =>
  tasks.map(([title, days], i) => {
    const [year, month, day] = dayFromNow(days).split('-')
    return { label: `Task ${i + 1}`, title, year, month, day, deadlinee: `${month}/${day}/${year}` }
  })
