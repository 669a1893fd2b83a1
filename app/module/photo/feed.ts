import { readText } from '@/global/request/values'
import { toAddress } from '@/global/navigation/address'
import type { Post } from '@/module/activity/post/post'
import type { FeedTables, Sentence } from '@/module/activity/feed-tables'
import PhotoAttachment from './photo-attachment.vue'

const commented: Sentence = ["%1$s commented on %2$s's %3$s", 'poster', 'owner', 'item']

/** The address that opens the photo among the others of its album. Without an album, the headline links to the photo alone. */
function getAddressInAlbum(post: Post): string | undefined {
  const photo = post.getThing('item')
  const album = post.getThing('parent')
  if (!album.type || !album.id) return
  return toAddress('photos', album.type, album.id, readText(post.sType) || photo.type, photo.id)
}

export default {
  headlines: [
    {
      types: ['album_photo_new', 'advalbum_photo_new'],
      says: ['%s added 1 photo to album %s', 'poster', 'item'],
      several: ['%1$s added %2$s photos to album %3$s', 'poster', 'count', 'item'],
    },
    {
      types: ['group_photo_upload', 'advgroup_photo_upload'],
      says: ['%s added 1 photo', 'poster'],
      several: ['%s added %s photos ', 'poster', 'count'],
    },
    { types: ['comment_album', 'comment_advalbum'], says: commented, item: { title: 'album' } },
    {
      types: ['comment_album_photo', 'comment_advalbum_photo'],
      says: commented,
      item: { title: 'photo', url: getAddressInAlbum },
    },
  ],
  cards: [
    {
      types: [
        'album_photo',
        'advalbum_photo',
        'vtbusinesspages_photo',
        'event_photo',
        'vtevent_photo',
        'group_photo',
        'vtlistings_photo',
        'advgroup_photo',
      ],
      component: PhotoAttachment,
    },
  ],
} satisfies FeedTables
