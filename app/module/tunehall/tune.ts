import { discOutline, listOutline, musicalNoteOutline } from 'ionicons/icons'
import { type Id, readList, type Text } from '@/global/request/values'
import { plainText } from '@/global/text/markup'
import { Music } from '@/module/music/music'
import type { Song } from '@/module/music/player/player'

export interface Genre {
  iGenreId?: Id
  sTitle?: Text
}

export interface Performer {
  iArtistId?: Id
  /** In playlists, the artist's id has this name. */
  sArtistId?: Id
  sTitle?: Text
  /** Set for artists who are in the site's catalogue, and so have a page. */
  isAdmin?: unknown
}

export const joinTitles = (rows: unknown): string =>
  readList(rows)
    .map(({ sTitle }) => plainText(sTitle))
    .join(', ')

/** An album, a song or a playlist of Tunehall, the site's music catalogue. */
export abstract class Tune extends Music {
  /** The album that a song is from. */
  declare album?: { id?: Id; title?: Text } | null
  declare aGenres?: Genre[] | false | null
  declare aArtists?: Performer[] | false | null
  declare aTags?: Text[] | false | null

  abstract getKind(): Kind
  override getType(): string {
    return this.sModelType || `vtmusic_${this.getKind()}`
  }
}

class Album extends Tune {
  override idAttribute = 'iAlbumId'
  getKind(): Kind {
    return 'album'
  }
}

class SingleSong extends Tune {
  override idAttribute = 'iSongId'
  getKind(): Kind {
    return 'song'
  }
  /** The player on the song's page plays only this song. */
  override getSongs(): Song[] {
    return [this]
  }
}

class Playlist extends Tune {
  override idAttribute = 'iPlaylistId'
  getKind(): Kind {
    return 'playlist'
  }
}

/** How albums, songs and playlists differ. The keys are also parts of request names, such as `vtmusic/albumdetail`. */
export const kinds = {
  album: {
    idField: 'iAlbumId',
    model: Album,
    icon: discOutline,
    fetch: 'vtmusic/fetch',
    texts: {
      all: 'All Albums',
      mine: 'My Albums',
      search: 'Search albums',
      empty: 'No albums found.',
      noMore: 'No more albums',
      edit: 'Edit Album',
      edited: 'Album has been updated successfully',
      delete: 'Delete Album',
      askDelete: 'Are you sure you want to delete this album?',
      liked: 'Album liked successfully',
      unliked: 'Album unliked successfully',
    },
  },
  song: {
    idField: 'iSongId',
    model: SingleSong,
    icon: musicalNoteOutline,
    fetch: 'vtmusic/fetch_song',
    texts: {
      all: 'All Songs',
      mine: 'My Songs',
      search: 'Search songs',
      empty: 'No songs found.',
      noMore: 'No more songs',
      edit: 'Edit Song',
      edited: 'Song has been updated successfully',
      delete: 'Delete Song',
      askDelete: 'Are you sure you want to delete this song?',
      liked: 'Song liked successfully',
      unliked: 'Song unliked successfully',
    },
  },
  playlist: {
    idField: 'iPlaylistId',
    model: Playlist,
    icon: listOutline,
    fetch: 'vtmusic/fetch_playlist',
    texts: {
      all: 'All Playlists',
      mine: 'My Playlists',
      search: 'Search playlists',
      empty: 'No playlists found.',
      noMore: 'No more playlists',
      edit: 'Edit Playlist',
      edited: 'Playlist has been updated successfully',
      delete: 'Delete Playlist',
      askDelete: 'Are you sure you want to delete this playlist?',
      liked: 'Playlist liked successfully',
      unliked: 'Playlist unliked successfully',
    },
  },
} as const
export type Kind = keyof typeof kinds
