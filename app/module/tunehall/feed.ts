import { readInteger, readList, readText } from '@/global/request/values'
import { plural } from '@/global/language/language'
import { toAddress } from '@/global/navigation/address'
import type { Fields, Link, Post } from '@/module/activity/post/post'
import type { FeedTables } from '@/module/activity/feed-tables'
import SongAttachment from '@/module/music/song-attachment.vue'

function getMusicAlbumLink(post: Post): Link {
  const [album] = post.getAttachments()
  return album ? { title: album.sTitle, url: toAddress(album.sModelType, album.iId) } : post.getLink('item')
}

function describeSongs({ iTotalSong, aGenres }: Fields): string {
  const count = readInteger(iTotalSong)
  const genres = readList(aGenres).map(({ sTitle }) => readText(sTitle))
  return [plural(count, '%s song', '%s songs'), genres.join(', ')].filter(Boolean).join(' · ')
}

export default {
  headlines: [
    { types: ['vtmusic_playlist_create'], says: ['%s created a new playlist %s', 'poster', 'item'] },
    {
      types: ['vtmusic_album_create', 'vtbusinesspages_vtmusic_album_create', 'advgroup_vtmusic_album_create'],
      says: ['%s created a new album %s', 'poster', getMusicAlbumLink],
    },
    {
      types: ['vtmusic_song_addalonesongs', 'vtbusinesspages_vtmusic_songs_create', 'advgroup_vtmusic_song_create'],
      says: ['%s uploaded %s new song(s)', 'poster', 'count'],
    },
  ],
  cards: [
    {
      types: ['vtmusic_album', 'vtmusic_playlist'],
      url: ({ sModelType, iAlbumId, iPlaylistId }) => toAddress(sModelType, iAlbumId ?? iPlaylistId),
      picture: 'sCoverUrl',
      // Only draws a play button on the cover.
      isVideo: true,
      note: describeSongs,
    },
    { types: ['vtmusic_song', 'vtmusic_alonesong'], component: SongAttachment },
  ],
} satisfies FeedTables
