import type { Site } from '../site.ts'
import { daysAgo } from './days.ts'
import { perSite } from './per-site.ts'
import { serializeReactions } from './reactions.ts'

export interface SiteBlog {
  iEntryId: number
  /** The author's id. */
  by: number
  sTitle: string
  sBody: string
  iCategoryId: number
  auth: { view: string; comment: string }
  iTimeStamp: number
  iTotalView: number
  bIsDraft?: boolean
  bIsApproved?: boolean
  bCanView?: boolean
}

export const blogCategories = [
  { id: 1, title: 'Everyday life' },
  { id: '2', title: 'Food &amp; drink' },
  { id: 3, title: 'On the road' },
]

type Sketch = [title: string, by: number, category: number, body: string, more?: Partial<SiteBlog>]

const imageParagraph = (name: string) => `<p><img src="/picture/${name}.svg" width="800" height="600" /></p>`

const sketches: Sketch[] = [
  [
    'What a year without a car taught me',
    2,
    3,
    `<p>In January I gave my keys to my sister and said that I wanted them back in December. I didn’t.</p>
<p>The first month was cold and I was late for everything. In the second I was on time, and in the third I noticed that I knew the names of the people at my bus stop.</p>
${imageParagraph('road')}
<h3>What I pack now</h3>
<ul><li>A book that may get wet.</li><li>Two bananas, one for somebody else.</li><li>Ten minutes more than I need.</li></ul>
<p>People ask what I miss. Driving home from the sea in the dark, with everybody asleep but me. Nothing else. The <a href="https://example.com/bus">timetable</a> is on my fridge.</p>`,
  ],
  [
    'Soup &amp; patience',
    1,
    2,
    '<p>Start with more onions than seems right. <b>Slowly.</b> If they are brown after ten minutes, you were too quick.</p><p>Everything else is a matter of taste.</p>',
  ],
  [
    'Things that I will do differently when I begin for the fourth time, as I certainly will, because it is the beginning that I am good at',
    11,
    1,
    '<p>I have eleven notebooks with two pages in each. This one has three.</p>',
  ],
  [
    'A room of one’s own, on Tuesdays',
    1,
    0,
    '<p>On Tuesdays the kitchen is mine from eight to ten. Nobody asks where the scissors are.</p>',
    { bIsDraft: true, bIsApproved: false },
  ],
  ['Letters to my knees', 1, 1, '<p>Dear both,</p><p>we need to talk about the stairs.</p>', { bIsApproved: false }],
  ['Only for friends', 4, 1, '<p>Nobody else reads this.</p>', { bCanView: false }],
]

const titles = ['Rain, again', 'Bread on Sunday', 'Night train', 'Small repairs', 'The neighbour’s piano', 'Low tide']
const notes = [
  'I had a plan for today. Then the weather had one.',
  'It took four hours, and it was gone in ten minutes. That is how I know that it was good.',
  'Somewhere behind the border I woke up and did not know in which country. It was the best hour of the trip.',
]

/** The blog entries of a site, newest first. */
export const blogsOf = perSite((): SiteBlog[] => {
  const earlier = Array.from({ length: 24 }, (_, i): Sketch => [
    titles[i % titles.length]!,
    1 + ((i * 5) % 14),
    i % 4,
    `<p>${notes[i % notes.length]}</p>`,
  ])
  return [...sketches, ...earlier].map(([sTitle, by, iCategoryId, sBody, more], i) => ({
    iEntryId: 901 + i,
    by,
    sTitle,
    sBody,
    iCategoryId,
    auth: { view: 'everyone', comment: 'friends' },
    iTimeStamp: daysAgo(i * 4 + 0.2),
    iTotalView: (i * 61 + 118) % 700,
    ...more,
  }))
})

export function serializeBlog(site: Site, { by, ...blog }: SiteBlog, subscriptions: Set<number>) {
  const isMine = by === site.me.iUserId
  return {
    bIsDraft: false,
    bIsApproved: true,
    ...blog,
    sDescription: blog.sBody.replace(/<h3>.*/s, '').replace(/<img.*?>/g, ''),
    sCategory: blogCategories.find(({ id }) => Number(id) === blog.iCategoryId)?.title ?? '',
    iUserId: by,
    sFullName: site.member(by)!.sFullName,
    sUserImage: site.member(by)!.imgIcon,
    bIsSubscribed: subscriptions.has(by),
    bCanEdit: isMine,
    bCanDelete: isMine,
    ...serializeReactions(site, blog.iEntryId, 'blog'),
  }
}
