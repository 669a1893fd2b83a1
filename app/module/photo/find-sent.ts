import { isNamedAfter, type Picture } from '@/global/base/form/pictures'
import { $http2 } from '@/global/request/http2'
import { ifRefused, type Reply } from '@/global/request/reply'
import { readList } from '@/global/request/values'
import type { PhotoParent } from './photo'

/**
 * For what sends a photo: answers the one that the site has made of it already, if no answer had come. Sent again, it
 * would be there twice.
 */
export async function findSent(photo: Picture, parent: PhotoParent): Promise<Reply | undefined> {
  if (!photo.isUnsure) return
  const { iParentId, sParentType } = parent
  const fields = 'id,title,type,imgFull,imgNormal,albumId'
  // It may have been the first of many.
  const query = { iParentId, sParentType, iPage: 1, sOrder: 'recent', iAmountOfPhoto: 100, fields }
  const photos = await $http2.get('photo/fetch_photo', query, { cache: false }).catch(ifRefused(() => []))
  return readList(photos).find(({ sTitle }) => isNamedAfter(photo, sTitle))
}
