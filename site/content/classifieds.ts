import type { Site } from '../site.ts'
import { daysAgo } from './days.ts'
import { perSite } from './per-site.ts'
import { makePhoto, photosOf, type SitePhoto, toPhotoRow } from './photos.ts'
import { serializeReactions } from './reactions.ts'

export interface SiteListing {
  iListingId: number
  /** The seller's id. */
  by: number
  sTitle: string
  sBody: string
  iCategoryId: number
  price: number
  place: string
  iMainPhotoId?: number
  auth: { view: string; comment: string }
  iTimeStamp: number
  iTotalView: number
  bIsClosed: boolean
  bCanView?: boolean
}

export const classifiedCategories = [
  { id: '1', title: 'House &amp; garden' },
  { id: '2', title: 'Sports' },
  { id: '3', title: 'Books, music, games' },
]

type Sketch = [
  title: string,
  by: number,
  category: number,
  price: number,
  place: string,
  signs: string[],
  body?: string,
  more?: Partial<SiteListing>,
]

const sketches: Sketch[] = [
  [
    'Bicycle, ridden to work &amp; back for six years',
    2,
    2,
    140,
    'Rua das Flores 48, Porto',
    ['🚲', '🔧', '🔔', '🧤', '🧰'],
    'New chain, old saddle. It has never been left out in the rain, which can’t be said of me.<br /><br />The bell is <b>loud</b>. Come and try it on any evening after six.',
  ],
  [
    'Reading lamp',
    1,
    1,
    18.5,
    'Foz',
    ['💡', '📚'],
    'Turns left &amp; right.<br />Stays where you put it.',
    { bIsClosed: false },
  ],
  [
    'Box of jigsaw puzzles, one piece missing in all',
    1,
    3,
    0,
    '',
    ['🧩'],
    'Nobody knows which one.',
    { bIsClosed: true },
  ],
  [
    'Everything from the allotment that I can’t carry to the new flat: two spades, a watering can, eleven pots and a gnome',
    11,
    1,
    25,
    'Behind the old tram station, second gate on the left, Vila Nova de Gaia',
    ['🪴', '🧺', '🌻'],
  ],
  ['Guitar for a beginner who means it', 5, 3, 65, '', ['🎸'], 'I did not.'],
  ['Free: moving boxes', 8, 1, 0, 'Matosinhos', []],
  ['Tent for two', 3, 2, 80, 'Braga', ['⛺', '🎒']],
  ['Only for friends', 4, 3, 5, '', [], '', { bCanView: false }],
]

const things = [
  ['Running shoes, worn once', '👟'],
  ['Chess set', '♟️'],
  ['Teapot with a story', '🫖'],
  ['Yoga mat', '🧘'],
  ['Football, signed by nobody', '⚽'],
  ['Armchair', '🛋️'],
] as const
const places = ['Porto', 'Gaia', '', 'Aveiro']

/** The classified listings of a site, newest first. */
export const listingsOf = perSite((site): SiteListing[] => {
  const earlier = Array.from({ length: 21 }, (_, i): Sketch => {
    const [title, sign] = things[i % things.length]!
    return [title, 1 + ((i * 5) % 14), 1 + (i % 3), (i * 7) % 60, places[i % places.length]!, [sign], 'As good as new.']
  })
  return [...sketches, ...earlier].map(([sTitle, by, iCategoryId, price, place, signs, sBody = '', more], i) => {
    const iListingId = 1201 + i
    photosOf(site).photos.push(
      ...signs.map((sign, n) =>
        makePhoto(site, {
          iPhotoId: iListingId * 10 + n,
          sModelType: 'classified_photo',
          by,
          parent: `classified/${iListingId}`,
          url: `/picture/thing-${sign}-${iListingId}-${n}.svg`,
          iTimeStamp: daysAgo(i * 2 + 0.3),
        }),
      ),
    )
    return {
      iListingId,
      by,
      sTitle,
      sBody,
      iCategoryId,
      price,
      place,
      auth: { view: 'everyone', comment: 'friends' },
      iTimeStamp: daysAgo(i * 2 + 0.3),
      iTotalView: (i * 61 + 118) % 700,
      bIsClosed: false,
      ...more,
    }
  })
})

export const isPhotoOf =
  ({ iListingId }: SiteListing) =>
  ({ parent }: SitePhoto) =>
    parent === `classified/${iListingId}`

export function serializeListing(site: Site, listing: SiteListing) {
  const { by, price, place, iMainPhotoId, ...fields } = listing
  const photos = photosOf(site).photos.filter(isPhotoOf(listing))
  const main = photos.find(({ iPhotoId }) => iPhotoId === iMainPhotoId) ?? photos[0]
  const sFullPrice = price ? `€ ${price.toFixed(2)}` : ''
  const own = [
    ['Price', sFullPrice || 'Free'],
    ['Location', place],
  ]
  return {
    ...fields,
    fPrice: String(price),
    sFullPrice,
    sLocation: place,
    sCategory: classifiedCategories.find(({ id }) => Number(id) === fields.iCategoryId)?.title ?? '',
    sCustomContent: own.map(([label, text]) => (text ? `<div><b>${label}:</b> ${text}</div>` : '')).join(''),
    sFullPhotoUrl: main?.url ?? '',
    aPhotos: photos.map(photo => ({ ...toPhotoRow(photo), bIsMainPhoto: photo === main })),
    iUserId: by,
    sFullName: site.member(by)!.sFullName,
    sUserImage: site.member(by)!.imgIcon,
    bCanEdit: by === site.me.iUserId,
    bCanDelete: by === site.me.iUserId,
    bCanUploadPhoto: by === site.me.iUserId,
    ...serializeReactions(site, fields.iListingId, 'classified'),
  }
}
