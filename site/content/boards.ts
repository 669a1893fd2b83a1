import { dayFromNow, daysAgo, formatDay } from './days.ts'
import { perSite } from './per-site.ts'

export interface SiteBoardPost {
  id: number
  photo: string
  title: string
  description: string
  caption: string
  body: string
  timestamp: string
  iTimeStamp: number
  view_count: number
  like_count: number
  comment_count: number
  /** The category of a quote, or 0 for a post on the vision board. */
  iChannelId: number
}

const wishes = [
  'A house by the sea',
  'The finish line',
  '',
  'Lisbon in May',
  'A table for twelve friends and their children',
  'Tea &amp; time',
]

const sayings = [
  'Begin anywhere.',
  'Rest is a part of the work, not the reward for it',
  'Who asks is a fool for five minutes; who doesn’t ask is one for good',
  'Slowly is also forward',
  'Small steps count',
]

export const quoteCategories = [
  { id: 1, label: 'Courage' },
  { id: 2, label: 'Patience &amp; rest' },
  { id: 3, label: 'Friendship' },
]

export function makeBoardPost(id: number, post: Partial<SiteBoardPost>, daysBack = 0): SiteBoardPost {
  return {
    id,
    photo: '',
    title: '',
    description: '',
    caption: '',
    body: '',
    timestamp: formatDay(dayFromNow(-daysBack)),
    iTimeStamp: daysAgo(daysBack),
    view_count: 0,
    like_count: 0,
    comment_count: 0,
    iChannelId: 0,
    ...post,
  }
}

const makeBoardPosts = (count: number, highestId: number, scene: string, titles: string[]) =>
  Array.from({ length: count }, (_, i) =>
    makeBoardPost(
      highestId - i,
      {
        photo: `/picture/${scene}-${i}.svg`,
        title: titles[i % titles.length]!,
        description:
          i % 2 ? 'I want to hear the waves when I wake up, and to have room for everybody who comes by.' : '',
        caption: i % 3 ? '' : 'Since I was nine years old',
        body: i % 3 ? '' : 'A small one is enough.<br />With a door that doesn’t close properly.',
        view_count: i % 5,
        comment_count: i % 3,
      },
      i * 6 + 1,
    ),
  )

export const makeVisionBoardPosts = () => makeBoardPosts(28, 300, 'board', wishes)

/** The quotes that all members see. */
export const quotesOf = perSite(() =>
  makeBoardPosts(32, 731, 'quote', sayings).map((quote, i) => ({
    ...quote,
    iChannelId: i === 4 || i === 9 ? 3 : 1 + (i % 2),
    like_count: (i * 7) % 23,
  })),
)
