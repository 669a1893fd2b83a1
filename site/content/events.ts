import { now } from './days.ts'
import { perSite } from './per-site.ts'

export interface SiteEvent {
  id: number
  owner: number
  title: string
  description: string
  /** When it was created, in seconds. Missing for the sample events, which were created some days ago. */
  made?: number
  start: number
  end: number
  /** The offset of the event's time zone, in the various formats that the site sends. */
  offset: string | number
  place: string
  host: string
  category: number
  photo: string
  /** The owner has to approve new members. */
  isClosed?: boolean
  parent?: string
  view: string
  comment: string
  /** The event's members and their answers: 2 for "attending", 1 for "maybe", 0 for "not attending", undefined for none. */
  answers: Map<number, number | undefined>
  invited: Set<number>
  asking: Set<number>
}

export const eventCategories = [
  { id: 1, title: 'Health &amp; Fitness' },
  { id: 2, title: 'Learning' },
  { id: 3, title: 'Neighbourhood' },
]

const HOUR = 3600

type Sketch = [days: number, hour: number, owner: number, title: string, place: string, more?: Partial<SiteEvent>]

const run =
  'Fourteen easy kilometres along the river, at a pace that leaves breath for a chat. Coffee afterwards for whoever likes.'

const sketches: Sketch[] = [
  [2, 8, 2, 'Saturday long run', 'Parque da Cidade, north gate', { description: run, host: 'Riverside Runners' }],
  [3, 19, 1, 'Plan the year &amp; eat soup', 'Joana’s kitchen', { category: 2, offset: 1, parent: 'group 42' }],
  [4, 18, 5, 'First sail of the season', 'Marina, pier 3', { isClosed: true, photo: '' }],
  [6, 7, 8, 'Cold swim', 'Praia da Luz', {}],
  [
    9,
    10,
    11,
    'An introduction to long-distance walking for everyone who has always wanted to cross the Northern Valleys',
    'Town hall, second floor, the large room behind the library',
    { offset: 330, category: 2 },
  ],
  [12, 20, 3, 'Reading night', '', { host: '' }],
  [15, 9, 4, 'Repair café', 'Rua das Flores 48', { category: 3, parent: 'vtbusinesspages_business 71' }],
  [21, 17, 7, 'Garden day', 'Behind the school', { category: 3, photo: '' }],
  [-3, 18, 1, 'Winter lights', 'Old town', {}],
  [-10, 10, 6, 'Five kilometres, any pace', 'Vigeland Park', { offset: 1 }],
  [-24, 15, 2, 'Stretching for runners', 'Gym of the secondary school', {}],
]

/** The events of a site, with the upcoming ones first. */
export const eventsOf = perSite((): SiteEvent[] => {
  const today = Math.floor(now() / 86_400) * 86_400
  return sketches.map(([days, hour, owner, title, place, more], i) => {
    const start = today + days * 86_400 + hour * HOUR
    const guests = [2, 6, 8, 9, 10, 12, 13, 14, 4, 5].slice(0, 4 + ((i * 5) % 7))
    return {
      id: 501 + i,
      owner,
      title,
      place,
      description: 'Everybody is welcome.',
      start,
      end: start + 2.5 * HOUR,
      offset: '0',
      host: '',
      category: 1,
      photo: `/picture/event-${i}.svg`,
      view: 'everyone',
      comment: 'everyone',
      answers: new Map([[owner, 2], ...guests.map((id): [number, number] => [id, (id * id + i) % 3])]),
      invited: new Set(i === 3 ? [1] : []),
      asking: new Set(),
      ...more,
    }
  })
})
