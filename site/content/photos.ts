import type { Call, Site } from '../site.ts'
import { daysAgo } from './days.ts'
import { toPerson } from './members.ts'
import { perSite } from './per-site.ts'
import { serializeReactions } from './reactions.ts'

export interface SiteAlbum {
  iAlbumId: number
  sModelType: string
  /** The owner's id. */
  by: number
  /** The group or other item that the album belongs to, such as "group/42". Empty if it has none. */
  parent: string
  sTitle: string
  sDescription: string
  iCategoryId: number
  auth: { view: string; comment: string }
  iTimeStamp: number
}

export interface SitePhoto {
  iPhotoId: number
  sModelType: string
  by: number
  iAlbumId: number
  /** The item that the photo was uploaded for, such as "group/42". Empty for photos in albums. */
  parent: string
  url: string
  sTitle: string
  sDescription: string
  iTimeStamp: number
}

export const photoCategories = [
  { id: 1, title: 'Outdoors' },
  { id: 2, title: 'Town &amp; people' },
  { id: 3, title: 'Food' },
]

type Sketch = [title: string, by: number, scene: string, count: number, description?: string]

const albums: Sketch[] = [
  ['Along the river', 2, 'field', 14, 'Every Saturday from March to June, whatever the weather.'],
  ['Summer on the coast', 1, 'sea', 23, 'Two weeks, one small boat &amp; far too many photos.'],
  ['Rooftops', 4, 'town', 9],
  ['The old forest', 6, 'wood', 12, 'North of Oslo. The path begins behind the last tram stop.'],
  ['One hundred mornings', 1, 'hills', 31, 'The same window at seven o’clock.'],
  ['Harbours', 5, 'sea', 8],
  ['Everything that I planted and that came up against all expectations, 2024 to 2026', 11, 'field', 6],
  ['Neighbours', 9, 'town', 5],
  ['First snow', 6, 'wood', 3],
  ['Lisbon', 1, 'town', 11, 'Up and down, and up again.'],
  ['Test pictures', 1, 'field', 1],
  ['Crossing the fjord', 13, 'sea', 7],
  ['Hut to hut', 3, 'hills', 10],
  ['Meadows', 12, 'field', 4],
]

const titles = ['', 'Just before the rain', '', 'Seven o’clock', 'Bread &amp; cheese', '', 'The way back']
const texts = [
  '',
  'We had been walking since five, and nobody said a word for ten minutes. Then Tomás opened the biscuits.',
  '',
]

export const makePhoto = (site: Site, photo: Partial<SitePhoto>): SitePhoto => ({
  iPhotoId: site.newId(),
  sModelType: 'album_photo',
  by: 1,
  iAlbumId: 0,
  parent: '',
  url: '',
  sTitle: '',
  sDescription: '',
  iTimeStamp: daysAgo(0),
  ...photo,
})

/** The photo albums of a site, and all of its photos, newest first. */
export const photosOf = perSite(site => {
  const photos: SitePhoto[] = []
  const made = albums.map(([sTitle, by, scene, count, sDescription = ''], i): SiteAlbum => {
    const iAlbumId = 61 + i
    for (let n = 0; n < count; n++) {
      const at = i + n
      photos.push(
        makePhoto(site, {
          iPhotoId: 900 - photos.length,
          by,
          iAlbumId,
          url: `/picture/${scene}-${iAlbumId}-${n}${at % 4 === 2 ? '-tall' : ''}.svg`,
          sTitle: titles[at % titles.length]!,
          sDescription: texts[at % texts.length]!,
          iTimeStamp: daysAgo(i * 9 + n / 4 + 0.1),
        }),
      )
    }
    return {
      iAlbumId,
      sModelType: 'album',
      by,
      parent: '',
      sTitle,
      sDescription,
      iCategoryId: 1 + (i % 2),
      auth: { view: 'everyone', comment: 'everyone' },
      iTimeStamp: daysAgo(i * 9 + 0.1),
    }
  })
  return { albums: made, photos }
})

/** Adds the photo that was uploaded with this request, and returns its id. Its title is at first the name of the file. */
export function addUploadedPhoto(site: Site, { me, files }: Call, more: Partial<SitePhoto>) {
  const { url, name: sTitle } = files[0]!
  const photo = makePhoto(site, { by: me.iUserId, url, sTitle, ...more })
  photosOf(site).photos.unshift(photo)
  return { iPhotoId: photo.iPhotoId }
}

/** Returns a photo as lists contain it, without the member's permissions. */
export const toPhotoRow = ({ iPhotoId, iAlbumId, sModelType, sTitle, url }: SitePhoto) => ({
  iPhotoId,
  iAlbumId,
  sModelType,
  sTitle,
  sPhotoUrl: url,
  sFullPhotoUrl: url,
})

export const serializePhoto = (site: Site, photo: SitePhoto) => ({
  ...toPhotoRow(photo),
  sDescription: photo.sDescription,
  iTimeStamp: photo.iTimeStamp,
  user: toPerson(site.member(photo.by)!),
  bCanEdit: photo.by === site.me.iUserId,
  bCanDelete: photo.by === site.me.iUserId,
  ...serializeReactions(site, photo.iPhotoId, photo.sModelType),
})

export function serializeAlbum(site: Site, { by, parent: _, ...album }: SiteAlbum) {
  const photos = photosOf(site).photos.filter(({ iAlbumId }) => iAlbumId === album.iAlbumId)
  return {
    ...album,
    user: toPerson(site.member(by)!),
    sFullPhotoUrl: photos[0]?.url ?? '',
    iTotalPhoto: photos.length,
    ...serializeReactions(site, album.iAlbumId, album.sModelType),
  }
}
