import { daysAgo } from './days.ts'
import { perSite } from './per-site.ts'
import { makePhoto, photosOf } from './photos.ts'
import { makeVideo, videosOf } from './videos.ts'

export interface SiteListing {
  id: number
  owner: number
  title: string
  /** A description in one line. */
  short: string
  description: string
  /** The seller's text about themselves. */
  about: string
  price: number
  currency: string
  category: number
  place: string
  lat?: number
  long?: number
  /** When the listing expires, in seconds. 0 if it doesn't. */
  end: number
  view: string
  status: string
  approval: string
  views: number
  time: number
}

export const listingCategories = [
  { id: 0, title: 'All Categories' },
  { id: 1, title: 'Sports &amp; outdoors' },
  { id: 2, title: 'Books' },
  { id: 3, title: 'Home' },
]

export const currencies = [
  { id: 'USD', title: 'US dollar', is_default: 0 },
  { id: 'EUR', title: 'Euro', is_default: 1 },
  { id: 'GBP', title: 'Pound sterling', is_default: 0 },
]

type Sketch = [owner: number, title: string, price: number, place: string, more?: Partial<SiteListing>]

const bike =
  '<p>A steel frame from 1987, repainted in <b>dark green</b>, with new tyres and a chain that has seen forty kilometres. It is made for somebody between 1.65 and 1.80 metres.</p><p>I rode it to work for six years and never once arrived angry. Now I work at home, and it stands in the hall and looks at me. Come by and try it: the street in front of the house is quiet, and there is a hill behind the church. More pictures are at <a href="https://example.com/bike">example.com</a>.</p>'

const sketches: Sketch[] = [
  [2, 'Touring bike, steel &amp; forgiving', 240, 'Rua das Flores 48, Porto', { description: bike, end: daysAgo(-19) }],
  [1, 'Running shoes, worn twice', 45, 'Rua do Almada 210, Porto', { short: 'Size 39. They are too small for me.' }],
  [1, 'Twelve books about beginning', 0, '0', { category: 2, approval: 'PENDING', end: daysAgo(-3) }],
  [5, 'Two-person kayak', 380.5, 'Marina, pier 3, Lagos', { currency: 'GBP', end: daysAgo(2) }],
  [
    11,
    'Everything that one needs to cross the Northern Valleys on foot, from the tent to the last tin of beans, only as a whole',
    1250,
    'Behind the old railway station, third door on the left, Upper Featherstonehaugh, Northern Valleys NV7 4QX',
    { description: '', short: '' },
  ],
  [1, 'Kitchen table for eight', 120, 'Rua da Picaria 9, Porto', { category: 3, status: 'closed' }],
  [8, 'Alarm clock without a snooze button', 12, 'Yanaka 3-12-6, Taito, Tokyo', { category: 3, view: 'owner' }],
]

const more = ['Yoga mat', 'Tent for two', 'Bread oven', 'Headlamp', 'Letters to a young runner', 'Wool blanket']

const scenes = ['town', 'field', 'wood', 'sea', 'hills']

/** The listings of a site, newest first. */
export const listingsOf = perSite((site): SiteListing[] => {
  const { photos, albums } = photosOf(site)
  const earlier = Array.from({ length: 19 }, (_, i): Sketch => [
    2 + ((i * 5) % 12),
    more[i % more.length]!,
    10 + i * 7,
    'Porto',
  ])
  const getListingReference = (i: number) => `vtlistings_listing/${801 + i}`
  const listings = [...sketches, ...earlier].map(([owner, title, price, place, changes], i) => {
    for (let n = 0; n < [4, 3, 1, 2, 0][i % 5]!; n++)
      photos.push(
        makePhoto(site, {
          by: owner,
          parent: getListingReference(i),
          sModelType: 'vtlistings_photo',
          url: `/picture/${scenes[i % 5]}-listing-${i}-${n}.svg`,
          iTimeStamp: daysAgo(300 + i),
        }),
      )
    return {
      id: 801 + i,
      owner,
      title,
      price,
      place,
      lat: 41.15,
      long: -8.61,
      short: 'In good order, and looking for somebody who uses it.',
      description: 'It can be picked up on any evening after six.',
      about: 'I sell what I no longer need, and answer within a day.<br />Cash or bank transfer.',
      currency: 'EUR',
      category: 1,
      end: 0,
      view: 'everyone',
      status: 'OPEN',
      approval: 'APPROVED',
      views: (i * 37 + 12) % 400,
      time: daysAgo(i * 4 + 0.2),
      ...changes,
    }
  })
  for (let n = 0; n < 2; n++)
    videosOf(site).push(
      makeVideo(site, { by: 2, parent: getListingReference(0), sTitle: 'Up the hill', iTimeStamp: daysAgo(300) }),
    )
  const album = {
    iAlbumId: 81,
    sModelType: 'vtlistings_album',
    by: 2,
    parent: getListingReference(0),
    sTitle: 'Six years on the road',
  }
  albums.push({ ...album, sDescription: '', iCategoryId: 0, auth: { view: '', comment: '' }, iTimeStamp: daysAgo(300) })
  for (let n = 0; n < 5; n++)
    photos.push(makePhoto(site, { by: 2, iAlbumId: 81, url: `/picture/field-road-${n}.svg`, iTimeStamp: daysAgo(301) }))
  return listings
})
