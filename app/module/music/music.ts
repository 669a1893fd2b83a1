import { Model } from '@/global/base/item/model'
import { type Count, type Id, readList } from '@/global/request/values'
import type { Song } from './player/player'

/** The base of songs, albums, playlists and artists. */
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
 * A playlist of the site's basic music module, which also calls it an album. Some sites send these playlists with the
 * type `songloft_album`. Tunehall has playlists of its own.
 */
export class Playlist extends Music {
  override idAttribute = 'iAlbumId'
  override sModelType = 'music_playlist'
  override iTotalSong: Count = 0
  override iTotalPlay: Count = 0

  declare iAlbumId?: Id
}
