import { discOutline, listOutline, musicalNoteOutline } from 'ionicons/icons'
import type { Person } from '@/global/base/item/model'
import { type Id, readList, type Text } from '@/global/base/item/values'
import { plainText } from '@/global/text/markup'
import { Music } from '@/module/music/music'
import type { Song } from '@/module/music/player/player'

export interface Genre {
  iGenreId?: Id
  sTitle?: Text
}

export interface Performer {
  iArtistId?: Id
  /** What playlists call it. */
  sArtistId?: Id
  sTitle?: Text
  /** Set for artists of the site's catalogue, who have a page. */
  isAdmin?: unknown
}

export const readTitles = (rows: unknown): string =>
  readList(rows)
    .map(({ sTitle }) => plainText(sTitle))
    .join(', ')

/** An album, a song or a playlist of the catalogue. */
export class Tune extends Music {
  declare album?: Person | null
  declare aGenres?: Genre[] | false | null
  declare aArtists?: Performer[] | false | null
  declare aTags?: Text[] | false | null

  getKind(): Kind {
    return 'song'
  }
  override getType(): string {
    return this.sModelType || `vtmusic_${this.getKind()}`
  }
}

class Album extends Tune {
  override idAttribute = 'iAlbumId'
  override getKind(): Kind {
    return 'album'
  }
}

class SingleSong extends Tune {
  override idAttribute = 'iSongId'
  override getSongs(): Song[] {
    return [this]
  }
}

class Playlist extends Tune {
  override idAttribute = 'iPlaylistId'
  override getKind(): Kind {
    return 'playlist'
  }
}

/** What the three differ in. Most requests and texts are made of their names. */
export const kinds = {
  album: { title: 'Album', id: 'iAlbumId', model: Album, icon: discOutline, fetch: 'vtmusic/fetch' },
  song: { title: 'Song', id: 'iSongId', model: SingleSong, icon: musicalNoteOutline, fetch: 'vtmusic/fetch_song' },
  playlist: {
    title: 'Playlist',
    id: 'iPlaylistId',
    model: Playlist,
    icon: listOutline,
    fetch: 'vtmusic/fetch_playlist',
  },
}
export type Kind = keyof typeof kinds
