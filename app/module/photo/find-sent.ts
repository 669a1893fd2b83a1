import { isNamedAfter, type Picture } from '@/global/base/form/pictures'
import { $http2 } from '@/global/request/http2'
import { ifRefused, type Reply } from '@/global/request/reply'
import { readList } from '@/global/request/values'
import { Photo, type PhotoParent } from './photo'

/** For the `read` of `Pictures`: the newest photos of an item. Only by its title can one be known again. */
export async function readNewest({ iParentId, sParentType }: PhotoParent): Promise<Picture[]> {
  const fields = 'id,title,type,imgFull,imgNormal,albumId'
  // It may have been the first of many.
  const query = { iParentId, sParentType, iPage: 1, sOrder: 'recent', iAmountOfPhoto: 100, fields }
  const photos = await $http2.get('photo/fetch_photo', query, { cache: false }).catch(ifRefused(() => []))
  return readList(photos)
    .filter(({ sTitle }) => sTitle)
    .map(row => {
      const { iPhotoId: id, sPhotoUrl: src, sTitle: title } = row
      return { id, src, title, about: Photo.from(row).getReference() }
    })
}

/** The one that the site has made of this photo, if no answer had come. */
export const findUploaded = async (photo: Picture, parent: PhotoParent): Promise<Picture | undefined> =>
  photo.mayHaveArrived ? (await readNewest(parent)).find(({ title }) => isNamedAfter(photo, title)) : undefined

/** Deletes that one, after the member has taken the photo away: all could still see it. */
export async function deleteIfUploaded(photo: Picture, parent: PhotoParent): Promise<Reply> {
  const sent = await findUploaded(photo, parent)
  return sent ? $http2.post('photo/delete', { iPhotoId: sent.id, ...sent.about }, { needs: false }) : {}
}
