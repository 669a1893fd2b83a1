import { Model } from '@/global/base/item/model'
import { type Count, type Id, readList } from '@/global/request/values'
import type { Song } from './player/player'

/** Something that plays, or an artist. */
export class Music extends Model {
  declare sFullPhotoUrl?: string
  declare sCoverUrl?: string
  declare iTotalSong?: Count
  declare iTotalAlbum?: Count
  declare iTotalPlay?: Count
  declare aSongs?: Song[] | false | null

  getSongs(): Song[] {
    return readList<Song>(this.aSongs)
  }
}

/**
 * One of the site's basic playlists, which it also calls albums. Playlists of its older module have a type of their
 * own.
 */
export class Playlist extends Music {
  override idAttribute = 'iAlbumId'
  override sModelType = 'music_playlist'
  override iTotalSong: Count = 0
  override iTotalPlay: Count = 0

  declare iAlbumId?: Id
}
