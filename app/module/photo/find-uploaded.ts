import { isDefaultTitle, type Picture } from '@/global/base/form/pictures'
import { $http2 } from '@/global/request/http2'
import { ifRefused, type Reply } from '@/global/request/reply'
import { readList } from '@/global/request/values'
import { Photo, type PhotoParent } from './photo'

/**
 * Loads the newest photos of an item, so that `Pictures` finds an upload there that got no response. It's recognised by
 * its title, which is the name of the uploaded file. So photos without a title are left out.
 */
export async function loadNewestPhotos({ iParentId, sParentType }: PhotoParent): Promise<Picture[]> {
  const fields = 'id,title,type,imgFull,imgNormal,albumId'
  // As many as 100, because other photos may have been uploaded after the one that is searched for.
  const query = { iParentId, sParentType, iPage: 1, sOrder: 'recent', iAmountOfPhoto: 100, fields }
  const photos = await $http2.get('photo/fetch_photo', query, { cache: false }).catch(ifRefused(() => []))
  return readList(photos)
    .filter(({ sTitle }) => sTitle)
    .map(row => {
      const { iPhotoId: id, sPhotoUrl: src, sTitle: title } = row
      // `deleteUpload` sends this reference, because the site has several types of photos.
      return { id, src, title, about: Photo.from(row).getReference() }
    })
}

/** Finds a photo on the site whose upload got no response. Returns nothing if it never arrived. */
export async function findUpload(src: string, parent: PhotoParent): Promise<Picture | undefined> {
  const newest = await loadNewestPhotos(parent)
  return newest.find(({ title }) => isDefaultTitle(title, src))
}

/**
 * To be called when the member removes a photo from a form after its upload got no response. If the photo has arrived
 * nevertheless, this deletes it on the server, because others could see it.
 */
export async function deleteUpload(src: string, parent: PhotoParent): Promise<Reply> {
  const sent = await findUpload(src, parent)
  return sent ? $http2.post('photo/delete', { iPhotoId: sent.id, ...sent.about }, { replyNeeds: 'nothing' }) : {}
}
