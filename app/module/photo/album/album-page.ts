import { ItemLoader } from '@/global/base/load/item-loader'
import { singlePage } from '@/global/base/list/paging'
import { CommentThread } from '@/module/comment/comment-thread'
import { createPhotoList } from '../list/photo-grid'
import { Album } from './album'
import type { PhotoParent } from '../photo'
import { AlbumActions } from './album-actions'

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
    // Loads all photos at once, and not page by page.
    query: () => ({ ...getParent(), iPage: 1, iLimit: 1000, fields: 'id,title,type,imgFull,imgNormal,albumId' }),
    paging: singlePage,
  })
  return { loader, vm, photos, thread: new CommentThread(item) }
}
