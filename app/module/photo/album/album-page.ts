import { ItemLoader } from '@/global/base/load/item-loader'
import { byPage } from '@/global/base/list/paging'
import { readList } from '@/global/request/values'
import { CommentThread } from '@/module/comment/comment-thread'
import { createPhotoList } from '../list/photo-grid'
import { Album } from './album'
import type { PhotoParent } from '../photo'
import { AlbumActions } from './album-actions'

/** Nearly all albums have fewer photos, so they load at once. */
const PAGE_SIZE = 1000

/** Loads an album for its page, with photos and comments. `sItemType` is missing if the page's address has no type. */
export function useAlbumPage(iAlbumId: string, sItemType?: string) {
  const loader = new ItemLoader(Album.from({ iAlbumId }), 'photo/albumview', {
    data: { fields: 'id,title,desc,stats,canView,user,likes', sItemType },
  })
  const { item } = loader
  const vm = new AlbumActions(item, { sItemType })
  // Sent with the request, and stored in each photo. The viewer needs it to show the photo among the others.
  const getParent = (): PhotoParent => ({ sParentType: item.getType(), iParentId: iAlbumId })
  const photos = createPhotoList(getParent, {
    query: () => ({ ...getParent(), iLimit: PAGE_SIZE, fields: 'id,title,type,imgFull,imgNormal,albumId' }),
    paging: { ...byPage, isLast: reply => readList(reply).length < PAGE_SIZE },
  })
  return { loader, vm, photos, thread: new CommentThread(item) }
}
