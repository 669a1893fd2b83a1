import { dayFromNow } from './days.ts'
import { teamCategories } from './teams.ts'

/** The categories of goals. */
export const categories = {
  personal: [
    { id: 11, title: 'Health &amp; Fitness' },
    { id: 12, title: 'Career' },
    { id: 13, title: 'Relationships' },
    { id: 14, title: 'Money' },
    { id: 15, title: 'Home &amp; Family' },
    { id: 16, title: 'Learning' },
    { id: 17, title: 'Travel' },
  ],
  team: teamCategories,
}

/** A ready-made goal ("Goal Map") that members adopt. */
export interface SitePlan {
  id: number
  title: string
  photo: string
  summary: string
  /** The id of the mentor who wrote it. */
  owner: number
  iAdoptCount: number
  aCategoryId: { individual?: number[]; group?: number[] }
  /** The title of each task, and how many days after the start of the plan it's due. */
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
  {
    id: 506,
    title: 'Learn to swim as a grown-up',
    photo: '/picture/plan-506.svg',
    summary: 'Ten lessons, and then the lake.',
    owner: 6,
    iAdoptCount: 860,
    aCategoryId: { individual: [11, 16] },
    tasks: [
      ['Find a pool with a quiet hour', 4],
      ['Put your face into the water', 10],
      ['Float on your back', 24],
      ['Swim 25 metres', 52],
      ['Swim in a lake with a friend', 70],
    ],
  },
  {
    id: 507,
    title: 'Half a marathon in sixteen weeks',
    photo: '/picture/plan-507.svg',
    summary: 'For everybody who can run 5 km.',
    owner: 6,
    iAdoptCount: 2310,
    aCategoryId: { individual: [11] },
    tasks: [
      ['Three easy runs a week', 7],
      ['10 km without a break', 42],
      ['16 km, as slowly as you like', 84],
      ['Race day', 112],
    ],
  },
  {
    id: 508,
    title: 'Read twelve books in a year',
    photo: '/picture/plan-508.svg',
    summary: '',
    owner: 9,
    iAdoptCount: 1475,
    aCategoryId: { individual: [16] },
    tasks: [
      ['Choose the first three', 3],
      ['Twenty pages before you sleep', 14],
      ['Half way: six books', 180],
      ['The twelfth', 360],
    ],
  },
  {
    id: 509,
    title: 'Put six months of wages aside',
    photo: '/picture/plan-509.svg',
    summary: 'So that a broken washing machine is only a broken washing machine.',
    owner: 11,
    iAdoptCount: 958,
    aCategoryId: { individual: [14] },
    tasks: [
      ['Write down what goes out each month', 30],
      ['Open an account that you can’t see every day', 35],
      ['The first month is there', 120],
    ],
  },
  {
    id: 510,
    title: 'Have dinner together four times a week',
    photo: '/picture/plan-510.svg',
    summary: '',
    owner: 9,
    iAdoptCount: 523,
    aCategoryId: { individual: [13, 15] },
    tasks: [
      ['Agree on four evenings', 2],
      ['Everybody cooks once', 14],
      ['No phones at the table', 21],
    ],
  },
  {
    id: 511,
    title: 'clear out the house, one room after another',
    photo: '/picture/plan-511.svg',
    summary: 'From the drawer to the attic.',
    owner: 9,
    iAdoptCount: 417,
    aCategoryId: { individual: [15] },
    tasks: [
      ['One drawer', 1],
      ['The kitchen', 10],
      ['The wardrobes', 24],
      ['The cellar &amp; the attic', 60],
    ],
  },
  {
    id: 512,
    title: 'Speak Portuguese on your next holiday',
    photo: '/picture/plan-512.svg',
    summary: 'Enough for the market, the train and a good evening.',
    owner: 5,
    iAdoptCount: 689,
    aCategoryId: { individual: [16, 17] },
    tasks: [
      ['Ten words a day', 7],
      ['Order a meal without English', 30],
      ['Talk for half an hour', 80],
    ],
  },
  {
    id: 513,
    title: 'Walk across a country',
    photo: '/picture/plan-513.svg',
    summary: '',
    owner: 6,
    iAdoptCount: 204,
    aCategoryId: { individual: [11, 17] },
    tasks: [
      ['Choose the way', 14],
      ['Walk 20 km with what you will carry', 40],
      ['Take the time off work', 60],
      ['Set out', 120],
    ],
  },
  {
    id: 514,
    title: 'Find work that you look forward to',
    photo: '/picture/plan-514.svg',
    summary: 'Six honest weeks before you write the first letter.',
    owner: 11,
    iAdoptCount: 1102,
    aCategoryId: { individual: [12] },
    tasks: [
      ['List the hours that fly', 7],
      ['Talk with three people whose work you envy', 21],
      ['Write one letter that is only about them', 35],
    ],
  },
  {
    id: 515,
    title: 'Open your own shop',
    photo: '/picture/plan-515.svg',
    summary: 'With friends or alone.',
    owner: 11,
    iAdoptCount: 331,
    aCategoryId: { individual: [12, 14], group: [1] },
    tasks: [
      ['Write the plan on one page', 10],
      ['Sell to the first ten', 45],
      ['Sign for the room', 90],
      ['Open the door', 130],
    ],
  },
]

/** Returns the tasks of a plan. Their due dates assume that it starts today. */
export const getScheduledTasks = ({ tasks }: SitePlan) =>
  tasks.map(([title, days], i) => {
    const [year, month, day] = dayFromNow(days).split('-')
    return { label: `Task ${i + 1}`, title, year, month, day, deadlinee: `${month}/${day}/${year}` }
  })
