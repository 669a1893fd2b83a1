import { photoCategories, photosOf, serializePhoto, type SitePhoto, toPhotoRow } from '../content/photos.ts'
import { drop, ensureMarkup, getPage, requireItem, type SitePart, toMarkup } from '../site.ts'

type Data = Record<string, any>

const photo: SitePart = site => {
  const { photos } = photosOf(site)
  const withPhoto = requireItem(({ iPhotoId }) => photos.find(photo => photo.iPhotoId === Number(iPhotoId)))

  /** Returns the photos of an album, a member, another item such as a group, or the whole site. */
  function findPhotos({ sParentType, iParentId }: Data): SitePhoto[] {
    if (sParentType === 'all_photos') return photos
    if (sParentType === 'user') return photos.filter(({ by }) => by === Number(iParentId))
    if (/album$/.test(sParentType)) return photos.filter(({ iAlbumId }) => iAlbumId === Number(iParentId))
    return photos.filter(({ parent }) => parent === `${sParentType}/${iParentId}`)
  }

  return {
    requests: {
      'photo/categories': () => photoCategories,
      'photo/fetch_photo': ({ data }) => {
        const found = findPhotos({ sParentType: 'all_photos', ...data })
        const sorted =
          data.sOrder === 'popular' ? [...found].sort((a, b) => (a.iPhotoId % 9) - (b.iPhotoId % 9)) : found
        return getPage(sorted, data.iPage, data.iLimit ?? data.iAmountOfPhoto).map(toPhotoRow)
      },
      'photo/slider': ({ data }) => {
        const isOpened = ({ iPhotoId }: SitePhoto) => iPhotoId === Number(data.iCurrentPhotoId)
        const opened = photos.find(isOpened)
        const found = findPhotos(data.sParentType ? data : { sParentType: 'album', iParentId: opened?.iAlbumId })
        const place = found.findIndex(isOpened)
        if (place < 0) return []
        const isNext = data.sAction === 'next'
        const side = isNext ? found.slice(place) : found.slice(0, place).reverse()
        return getPage(side, isNext ? data.iNextPage : data.iPrevPage, data.iLimit).map(photo =>
          serializePhoto(site, photo),
        )
      },
      'photo/edit': withPhoto((photo, { data }) => {
        Object.assign(photo, { sTitle: toMarkup(data.sTitle), sDescription: ensureMarkup(data.sDescription) })
      }),
      'photo/delete': withPhoto(photo => drop(photos, photo)),
      'photo/setprofile': withPhoto((photo, { me }) => {
        me.imgIcon = me.sProfilePhotoUrl = photo.url
        return { user_image: photo.url, big_user_image: photo.url }
      }),
    },
  }
}

export default photo
