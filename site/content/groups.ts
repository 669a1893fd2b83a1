import { daysAgo } from './days.ts'
import { perSite } from './per-site.ts'
import { makePhoto, photosOf } from './photos.ts'

export interface SiteGroup {
  id: number
  owner: number
  title: string
  description: string
  category: number
  photo: string
  time: number
  view: string
  comment: string
  /** The owner has to approve new members. */
  isClosed?: boolean
  members: Set<number>
  officers: Set<number>
  invited: Set<number>
  asking: Set<number>
}

export const groupCategories = [
  { id: 1, title: 'Sports' },
  { id: 2, title: 'Books &amp; writing' },
  { id: 3, title: 'Home' },
]

type Sketch = [owner: number, title: string, description: string, more?: Partial<SiteGroup>]

const runners =
  'We run on Saturdays at eight, from the north gate of the park, <b>whatever the weather</b>. Nobody is left behind. Those who are new come at half past seven and get a cup of tea and a short round with one of us.<br /><br />More on <a href="https://example.com/runners">our page</a>.'

const sketches: Sketch[] = [
  [2, 'Riverside Runners', runners],
  [1, 'Night owls &amp; late risers', 'For everybody whose best hour comes after ten.', { category: 2 }],
  [5, 'Small boats', 'Sailing, rowing, and mending what broke.', { isClosed: true }],
  [8, 'One page a day', 'Write one page. Show it or don’t.', { category: 2, photo: '' }],
  [
    11,
    'Friends of long-distance walking in the Northern Valleys and everywhere else where there are no trains',
    '',
    { category: 0 },
  ],
  [3, 'Bread', 'Flour, water, salt and patience.', { category: 3 }],
  [12, 'Quiet mornings', '', { category: 3, members: new Set() }],
]

/** The groups of a site, in no particular order. */
export const groupsOf = perSite((site): SiteGroup[] => {
  for (let n = 0; n < 9; n++)
    photosOf(site).photos.push(
      makePhoto(site, {
        by: 2 + n,
        parent: 'group/42',
        sModelType: 'group_photo',
        url: `/picture/${n % 2 ? 'town' : 'sea'}-night-${n}.svg`,
        iTimeStamp: daysAgo(200 + n),
      }),
    )
  return sketches.map(([owner, title, description, more], i) => ({
    id: 41 + i,
    owner,
    title,
    description,
    category: 1,
    photo: `/picture/${['field', 'town', 'sea', 'wood'][i % 4]}-group-${i}.svg`,
    time: daysAgo(i * 17 + 3),
    view: 'everyone',
    comment: 'registered',
    members: new Set([owner, ...[2, 3, 4, 5, 6, 7, 9, 10, 11, 13].slice(i % 3, 6 + ((i * 5) % 7))]),
    officers: new Set(i === 1 ? [4] : []),
    invited: new Set(i === 1 ? [14] : i === 3 ? [1] : []),
    asking: new Set(i === 1 ? [8, 12] : []),
    ...more,
  }))
})
