import type { Site } from '../site.ts'
import { threadsOf } from './comments.ts'
import { daysAgo } from './days.ts'
import { reactionsOf } from './likes.ts'
import { toPerson } from './members.ts'
import { forSampleMember, perMember, perSite } from './per-site.ts'

export type Kind = 'album' | 'song' | 'playlist'

/** An album, a song or a playlist. Ids are only unique within a kind. */
export interface SiteMusic {
  id: number
  /** The owner's id. */
  by: number
  title: string
  description: string
  /** The ids of the songs in an album or playlist, in playing order. */
  songs: number[]
  genres: { iGenreId: unknown; sTitle: string }[]
  artists: { iArtistId: unknown; sTitle: string; isAdmin?: boolean }[]
  tags: string[]
  time: number
  plays: number
  view: string
  comment: string
  photo: string
  cover: string
  /** The group or other item that the music belongs to, such as "group 42". Empty if it has none. */
  parent: string
  canView: boolean
}

export const genres = ['Rock', 'Jazz', 'R&amp;B', 'Folk', 'Piano', 'Rock &amp; roll', 'Ambient'].map((sTitle, i) => ({
  iGenreId: i + 1,
  sTitle,
}))

const stories = [
  'Three friends from the coast who met on a night train &amp; never stopped playing. They write about weather, bread and the long way home.',
  'Sings, whistles, and builds her own instruments out of what the tide leaves behind.',
  '',
]

export const artists = [
  ['The Night Train', 'Porto, Portugal'],
  ['Marit &amp; the Tide', 'Bodø, Norway'],
  ['Seven Kettles', ''],
  ['The Northern Valleys Amateur Brass and Accordion Orchestra for Cheerful Occasions', 'Valdres'],
  ['Lamplight', 'Lyon, France'],
  ['Ola Birch', 'Accra, Ghana'],
  ['Paper Boats', 'Kyoto, Japan'],
  ['Slow Rivers', 'Galway, Ireland'],
].map(([sTitle = '', sLocation = ''], i) => ({
  iArtistId: 31 + i,
  sModelType: 'vtmusic_artist',
  sTitle,
  sLocation,
  isAdmin: true,
  sPhotoUrl: `/picture/${['town', 'sea', 'wood', 'field'][i % 4]}-artist-${i}.svg`,
  sFullPhotoUrl: `/picture/${['town', 'sea', 'wood', 'field'][i % 4]}-artist-${i}.svg`,
  sCoverUrl: `/picture/stage-${i}.svg`,
  aGenres: [genres[i % genres.length], genres[(i + 2) % genres.length]],
  sDescription: stories[i % 3],
  sFullDescription:
    i % 3 === 2
      ? ''
      : `<p>${stories[0]}</p><p>${stories[1]} More on <a href="https://example.com/band">their page</a>.</p>`,
}))

const songs: [title: string, by: number][] = [
  ['One shoe on', 2],
  ['Slow morning &amp; strong coffee', 1],
  ['The last tram', 5],
  ['What the baker said to the moon when nobody but the cat was listening, in three short movements', 8],
  ['Rain on a tin roof', 1],
  ['Kilometre nine', 2],
  ['Half past ten', 4],
  ['Wet feet', 6],
  ['Two cups', 3],
  ['Under the bridge <3'.replace('<', '&lt;'), 9],
  ['A very small boat', 5],
  ['Out of tune', 1],
  ['Nineteen days', 11],
  ['Windows open', 7],
]
const albums: [title: string, by: number, songs: number[], more?: Partial<SiteMusic>][] = [
  [
    'Songs for the first kilometre',
    2,
    [1, 6, 8, 13],
    {
      description: `Nothing faster than a heartbeat. ${stories[0]} Play it from the beginning, and leave the telephone at home.`,
    },
  ],
  ['Late &amp; quiet', 1, [2, 5, 7, 12], { parent: 'group 42' }],
  ['On the water', 5, [3, 11, 10]],
  [
    'Everything that we recorded in the kitchen between the two winters, and some of what the neighbours said',
    8,
    [4, 9],
  ],
  ['An empty album', 1, []],
  ['For family only', 4, [14], { canView: false }],
  ['Bread, butter, brass', 3, [9, 14, 1]],
  ['Short walks', 6, [8, 14, 2]],
  ['Harbour lights', 7, [10, 3, 12]],
]
const playlists: typeof albums = [
  ['My Saturday run', 1, [1, 6, 13, 8, 2]],
  ['Cooking for six', 2, [9, 4, 14]],
  ['Sleep', 1, [5, 7]],
  ['Rainy days &amp; Mondays', 10, [5, 3, 12, 10]],
  ['Nothing yet', 5, []],
]

const scenes = ['sea', 'wood', 'town', 'field']

export const makeMusic = (kind: Kind, id: number, more: Partial<SiteMusic>): SiteMusic => ({
  id,
  by: 1,
  title: '',
  description: '',
  songs: [],
  genres: [genres[id % genres.length]!, genres[(id + 3) % genres.length]!],
  artists: [
    { iArtistId: 31 + (id % artists.length), sTitle: artists[id % artists.length]!.sTitle, isAdmin: true },
    ...(id % 2 ? [{ iArtistId: 90 + id, sTitle: 'A friend with a trumpet' }] : []),
  ],
  tags: id % 3 ? ['morning', 'slow &amp; warm'] : [],
  time: daysAgo(0),
  plays: 0,
  view: 'everyone',
  comment: 'everyone',
  photo: `/picture/${scenes[id % 4]}-${kind}-${id}.svg`,
  cover: `/picture/${scenes[(id + 1) % 4]}-cover-${id}.svg`,
  parent: '',
  canView: true,
  ...more,
})

/** The music catalogue of a site. */
export const musicOf = perSite(() => {
  const makeSampleMusic = (kind: Kind, rows: typeof albums) =>
    rows.map(([title, by, songs, more], i) =>
      makeMusic(kind, i + 1, { title, by, songs, time: daysAgo(i * 4 + 0.3), plays: (i * 37 + 12) % 140, ...more }),
    )
  const parent = 'group 42'
  return {
    album: makeSampleMusic('album', albums),
    song: makeSampleMusic(
      'song',
      songs.map(([title, by], i) => [title, by, [], i === 4 || i === 6 ? { parent } : {}]),
    ),
    playlist: makeSampleMusic('playlist', playlists),
  }
})

/** The music that a member has listened to, latest first. */
export const historyOf = perMember(site => {
  const heard: [Kind, number][] = [
    ['song', 1],
    ['album', 1],
    ['playlist', 4],
    ['song', 3],
    ['song', 1],
    ['album', 2],
    ['song', 5],
    ['song', 10],
    ['song', 4],
    ['playlist', 2],
    ['song', 9],
    ['song', 14],
  ]
  return forSampleMember(
    site,
    heard.map(([kind, id], i) => ({ history_id: 600 - i, kind, id })),
  )
})

export function serializeMusic(
  site: Site,
  kind: Kind,
  music: SiteMusic,
  sModelType = `vtmusic_${kind}`,
): Record<string, unknown> {
  const catalogue = musicOf(site)
  const reference = { iItemId: music.id, sItemType: sModelType }
  const likes = reactionsOf(site)(reference, 'like')
  const album = catalogue.album.find(({ songs }) => kind === 'song' && songs.includes(music.id))
  const isMine = music.by === site.me.iUserId
  return {
    [{ album: 'iAlbumId', song: 'iSongId', playlist: 'iPlaylistId' }[kind]]: music.id,
    sTitle: music.title,
    sDescription: music.description,
    sPhotoUrl: music.photo,
    sFullPhotoUrl: music.photo,
    sCoverUrl: music.cover,
    user: toPerson(site.member(music.by)!),
    iTimeStamp: music.time,
    iTotalPlay: music.plays,
    ...(kind === 'song'
      ? { sSongPath: toSongPath(music), album: album && { id: album.id, title: album.title } }
      : { iTotalSong: music.songs.length }),
    aGenres: music.genres,
    aArtists:
      kind === 'playlist'
        ? music.artists.slice(0, 1).map(({ iArtistId: sArtistId, sTitle }) => ({ sArtistId, sTitle }))
        : music.artists,
    aTags: music.tags,
    bCanView: music.canView,
    bCanEdit: isMine,
    bCanDelete: isMine,
    bCanLike: true,
    bCanComment: true,
    bIsLiked: likes.has(site.me.iUserId),
    iTotalLike: likes.size,
    aUserLike: [...likes].map(id => toPerson(site.member(id)!)),
    iTotalComment: threadsOf(site).find(reference).length,
  }
}

/** Returns the address of a song's file. One file is missing, so that tests can play a song without one. */
const toSongPath = ({ id }: SiteMusic) => (id === 13 ? '/song/lost' : `/song/${id}.wav`)

export const serializeSongs = (site: Site, { songs }: SiteMusic) =>
  songs.flatMap(id => {
    const song = musicOf(site).song.find(song => song.id === id)
    return song ? { iSongId: id, sTitle: song.title, sSongPath: toSongPath(song) } : []
  })
