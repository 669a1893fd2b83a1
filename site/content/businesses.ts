import type { Site } from '../site.ts'
import { daysAgo } from './days.ts'
import { musicOf } from './music.ts'
import { perSite } from './per-site.ts'
import { photosOf } from './photos.ts'
import { makePost, postsOf } from './posts.ts'
import { videosOf } from './videos.ts'

interface SiteCover {
  id: number
  url: string
}

export interface SiteBusiness {
  id: number
  owner: number
  title: string
  /** A description in one line. */
  short: string
  description: string
  category: number
  /** "published", "unclaimed", "closed", "draft" … */
  status: string
  photo: string
  covers: SiteCover[]
  places: { title: string; address: string; lat?: number; long?: number }[]
  size: number | null
  rating: number
  reviews: number
  contact: { web: string; phone: string; fax: string; email: string; facebook: string; twitter: string }
  /** Searches don't find this business. */
  isHidden?: boolean
  /** The owner has to approve new members. */
  isClosed?: boolean
  time: number
  package: number
  members: Set<number>
  invited: Set<number>
  asking: Set<number>
  followers: Set<number>
  favourites: Set<number>
  /** Members who claim to own the business, with the state of their claim. */
  claims: Map<number, string>
}

export const businessCategories = [
  { id: 1, title: 'Health &amp; Fitness' },
  { id: 2, title: 'Sports' },
  { id: 3, title: 'Food &amp; Nutrition' },
  { id: 4, title: 'Learning' },
]

type Sketch = [owner: number, title: string, category: number, address: string, more?: Partial<SiteBusiness>]

const yoga =
  '<p>Two light rooms above the old harbour, and nobody who tells you to smile.</p><p>Classes are small: twelve mats, one teacher. Come ten minutes early, bring a towel, and leave the telephone in the basket by the door. Beginners start on Tuesdays; everybody else finds their hour in the <a href="https://example.com/plan">plan</a>.</p>'

const sketches: Sketch[] = [
  [
    2,
    'Still Water Yoga',
    1,
    'Rua das Flores 48, Porto',
    { size: 12, rating: 4.8, reviews: 7, short: 'Slow yoga for people who sit too much.', description: yoga },
  ],
  [
    1,
    'Two Wheels Workshop &amp; Café',
    2,
    'Rua do Heroísmo 31, Porto',
    { size: 5, rating: 3.6, reviews: 1, short: 'We mend it while you wait, or show you how.' },
  ],
  [4, 'The Slow Spoon', 3, 'Rua do Almada 210, Porto', { size: 8, rating: 4.1, reviews: 3, isClosed: true }],
  [5, 'Upwall Climbing Hall', 2, 'Avenida da Boavista 1004, Porto', { size: 20, rating: 5, reviews: 12 }],
  [6, 'Nordlys Running School', 1, 'Karl Johans gate 14, Oslo', { status: 'unclaimed', size: 0, covers: [] }],
  [
    11,
    'The Northern Valleys Institute for Long-Distance Walking, Slow Travel and Everything Else on Foot',
    4,
    'Behind the old railway station, third door on the left, Upper Featherstonehaugh, Northern Valleys NV7 4QX',
    { photo: '', size: 3, rating: 2.5, reviews: 2, short: '' },
  ],
  [8, 'Kissaten Moon', 3, 'Yanaka 3-12-6, Taito, Tokyo', { status: 'unclaimed', rating: 4.4 }],
  [1, 'Joana’s Reading Room', 4, 'Rua da Picaria 9, Porto', { status: 'closed', size: 1 }],
  [1, 'Rooftop Gym', 1, 'Rua de Cedofeita 112, Porto', { status: 'claimed', size: 2 }],
  [1, 'Sunday Soup Club', 3, '', { status: 'draft', size: null }],
  [3, 'Forno Bellini', 3, 'Via dei Coronari 21, Rome', { size: 6, rating: 4.9, reviews: 5 }],
  [9, 'École de Patience', 4, 'Rue Daguerre 40, Paris', { rating: 3.2 }],
  [7, 'Accra Swim Club', 2, 'Labadi Beach Road, Accra', { size: 9, rating: 4.6, reviews: 4 }],
  [13, 'Ruiz Boxing', 2, 'Calle de Embajadores 35, Madrid', { size: 4, rating: 4.2, status: 'unclaimed' }],
]

export const BUSINESS_TYPE = 'vtbusinesspages_business'

/** Assigns some of the site's photos, videos and music to a business page, and adds posts about it to the feed. */
function addSampleContent(site: Site, { id, title, short, photo }: SiteBusiness) {
  const { album, song, playlist } = musicOf(site)
  const [withSlash, withSpace] = [`${BUSINESS_TYPE}/${id}`, `${BUSINESS_TYPE} ${id}`]
  for (const item of [...photosOf(site).photos.slice(60, 69), ...videosOf(site).slice(9, 12)]) item.parent = withSlash
  for (const item of [album[6]!, ...song.slice(8, 11), playlist[1]!, playlist[3]!]) item.parent = withSpace

  const oItem = { id, type: BUSINESS_TYPE, title }
  const topic = id * 1000 + 2
  const posts: [by: number, sActionType: string, more?: object][] = [
    [
      7,
      'vtbusinesspages_review_create',
      { aAttachments: [{ sModelType: 'vtbusinesspages', iBusinessId: id, sTitle: 'Quiet', sDescription: 'At last.' }] },
    ],
    [
      4,
      'vtbusinesspages_topic_reply',
      {
        aAttachments: [
          { sModelType: 'vtbusinesspages_post', iId: topic * 1000 + 3, iTopicId: topic, sDescription: 'Count me in' },
        ],
      },
    ],
    [3, 'vtbusinesspages_join'],
    [2, 'vtbusinesspages_photo_upload', { sParams: { count: 3 } }],
    [
      2,
      'vtbusinesspages_business_create',
      {
        aAttachments: [
          { sModelType: BUSINESS_TYPE, iBusinessId: id, sTitle: title, sDescription: short, sFullPhotoUrl: photo },
        ],
      },
    ],
  ]
  postsOf(site).push(
    ...posts.map(([by, sActionType, more], i) =>
      makePost(200 - i, by, { sActionType, oItem, iTimeStamp: daysAgo(200 + i * 3), ...more }),
    ),
  )
}

/** The business pages of a site, newest first. */
export const businessesOf = perSite((site): SiteBusiness[] => {
  const businesses = sketches.map(([owner, title, category, address, more], i) => {
    const id = 71 + i
    return {
      id,
      owner,
      title,
      category,
      short: 'Open to everybody.',
      description: 'Come by, or write to us.',
      status: 'published',
      photo: `/picture/${['sea', 'town', 'field', 'wood'][i % 4]}-business-${id}.svg`,
      covers: ['field', 'town', 'sea']
        .slice(0, 1 + (i % 3) + (i ? 0 : 2))
        .map(scene => ({ id: site.newId(), url: `/picture/${scene}-cover-${id}.svg` })),
      places: address ? [{ title: 'Main house', address, lat: 41.15 + i / 100, long: -8.61 }] : [],
      size: 10,
      rating: 0,
      reviews: 0,
      contact: {
        web: i % 2 ? '' : `https://example.com/${id}`,
        phone: i % 3 ? '' : '+351 220 000 0' + id,
        fax: '',
        email: i % 4 === 3 ? '' : `hello-${id}@example.com`,
        facebook: '',
        twitter: '',
      },
      time: daysAgo(i * 11 + 2),
      package: 1 + (i % 2),
      members: new Set([owner, ...[2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14].slice(i, 13 - (i % 4))]),
      invited: new Set(i === 3 ? [1] : []),
      asking: new Set<number>(),
      followers: new Set([1, 5, 6, 12, 9, 3].slice(i % 3, 3 + (i % 4))),
      favourites: new Set(i % 3 ? [] : [1]),
      claims: new Map(i === 6 ? [[1, 'pending']] : i === 13 ? [[1, 'denied']] : i === 8 ? [[1, 'approved']] : []),
      ...more,
    }
  })
  addSampleContent(site, businesses[0]!)
  return businesses
})
