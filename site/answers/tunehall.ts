import {
  artists,
  genres,
  historyOf,
  type Kind,
  makeMusic,
  musicOf,
  serializeMusic,
  serializeSongs,
  type SiteMusic,
} from '../content/music.ts'
import { now } from '../content/days.ts'
import {
  type CreateItemHandler,
  drop,
  ensureMarkup,
  getPage,
  type Handler,
  isFound,
  refuse,
  requireItem,
  type SitePart,
  toMarkup,
} from '../site.ts'

const privacies = [
  { id: 'everyone', title: 'Everyone' },
  { id: 'friend', title: 'Friends &amp; followers' },
  { id: 'owner', title: 'Only Me' },
]

const questions = [
  ['Who can hear my songs?', 'Whoever you choose: the form behind <b>Edit Song</b> has a field for it.'],
  [
    'How do I make a playlist &amp; fill it?',
    'Tap the arrow on a song and then “Add to playlist”. This is how it looks:<br /><iframe width="640" height="360" src="//www.youtube.com/embed/a1B2c3D4e_-"></iframe>',
  ],
  [
    'May I upload what others have written?',
    'Only with their word. <a href="https://example.com/rights">More on this</a>',
  ],
].map(([sTitle, sAnswer]) => ({ sTitle, sAnswer }))

const orders: Record<string, (a: SiteMusic, b: SiteMusic) => number> = {
  recent: (a, b) => b.time - a.time,
  mostplay: (a, b) => b.plays - a.plays,
  mostlike: (a, b) => ((b.id * 7) % 14) - ((a.id * 7) % 14),
  mostview: (a, b) => (b.id % 5) - (a.id % 5),
  atoz: (a, b) => a.title.localeCompare(b.title),
  ztoa: (a, b) => b.title.localeCompare(a.title),
}

const ids = { album: 'iAlbumId', song: 'iSongId', playlist: 'iPlaylistId' }

/** The package "Tunehall" with albums, songs, artists and playlists. */
const tunehall: SitePart = site => {
  const catalogue = musicOf(site)
  const history = historyOf(site)
  const requireMusic = (kind: Kind): CreateItemHandler<SiteMusic> =>
    requireItem(data => catalogue[kind].find(({ id }) => id === Number(data[ids[kind]])))
  const matchesOwnerName = (music: SiteMusic, owner: unknown) => isFound(owner, site.member(music.by)!.sTitle)
  const matchesGenre = (own: { sTitle: string }[], genre: unknown) =>
    !genre || own.some(({ sTitle }) => isFound(genre, sTitle))

  const createListHandler =
    (kind: Kind): Handler =>
    ({ data, me }) => {
      const found = catalogue[kind]
        .filter(({ by }) => data.sView !== 'my' || by === me.iUserId)
        .filter(({ parent }) => !data.sParentType || parent === `${data.sParentType} ${data.iParentId}`)
        .filter(music => !data.iArtistId || music.artists.some(({ iArtistId }) => iArtistId === Number(data.iArtistId)))
        .filter(music => isFound(data.sSearch, music.title) && matchesOwnerName(music, data.sOwner))
        .filter(music => matchesGenre(music.genres, data.sGenre))
        .sort(orders[data.sOrder] ?? orders.recent)
      return getPage(found, data.iPage, data.iLimit).map(music => serializeMusic(site, kind, music))
    }

  const createDeleteHandler = (kind: Kind) => requireMusic(kind)(music => drop(catalogue[kind], music))

  const createEditFormHandler = (kind: Kind) =>
    requireMusic(kind)(music => ({
      aItem: {
        [ids[kind]]: music.id,
        sTitle: music.title,
        sDescription: music.description,
        sViewPrivacy: music.view,
        sCommentPrivacy: music.comment,
        aGenres: music.genres,
        ...(kind !== 'playlist' && { aArtists: music.artists }),
        ...(kind !== 'song' && { aSongs: serializeSongs(site, music) }),
      },
      viewOptions: privacies,
      commentOptions: privacies,
    }))

  const createSaveHandler =
    (kind: Kind): Handler =>
    ({ data, files }) => {
      const { [ids[kind]]: id, ...form } = JSON.parse(data.encoded)
      const music = catalogue[kind].find(music => music.id === Number(id))
      if (!music) return refuse('This can not be found.')
      Object.assign(music, {
        title: toMarkup(form.sTitle),
        description: ensureMarkup(form.sDescription),
        view: form.auth_view,
        comment: form.auth_comment,
        genres: form.sGenres,
        ...(form.sArtists && { artists: form.sArtists }),
        songs: music.songs.filter(song => !form.sSongDeleted?.map(Number).includes(song)),
        ...(files[0] && { [form.isAvatarUpload === 2 ? 'cover' : 'photo']: files[0].url }),
      })
      return { [ids[kind]]: music.id }
    }

  const createMusicHandlers = (kind: Kind): Record<string, Handler> => ({
    [kind === 'album' ? 'vtmusic/fetch' : `vtmusic/fetch_${kind}`]: createListHandler(kind),
    [`vtmusic/${kind}detail`]: requireMusic(kind)(music => ({
      ...serializeMusic(site, kind, music),
      ...(kind !== 'song' && { aSongs: serializeSongs(site, music) }),
    })),
    [`vtmusic/${kind}delete`]: createDeleteHandler(kind),
    [`vtmusic/${kind}_form_edit`]: createEditFormHandler(kind),
    [`vtmusic/${kind}_edit`]: createSaveHandler(kind),
  })

  const countMusic = (kind: Kind, artistId: number) =>
    catalogue[kind].filter(({ artists }) => artists.some(({ iArtistId }) => iArtistId === artistId)).length
  const serializeArtist = (artist: (typeof artists)[number]) => ({
    ...artist,
    iTotalSong: countMusic('song', artist.iArtistId),
    iTotalAlbum: countMusic('album', artist.iArtistId),
  })
  const withArtist = requireItem(({ iArtistId }) => artists.find(artist => artist.iArtistId === Number(iArtistId)))

  /** Returns the songs to be added to a playlist: a single one, or all songs of an album. */
  const findSongIds = ({ sType, iItemId }: Record<string, any>) =>
    sType === 'vtmusic_song'
      ? [Number(iItemId)]
      : (catalogue.album.find(({ id }) => id === Number(iItemId))?.songs ?? [])

  return {
    requests: {
      ...createMusicHandlers('album'),
      ...createMusicHandlers('song'),
      ...createMusicHandlers('playlist'),

      'vtmusic/updateplaycount': ({ data }) => {
        const song = catalogue.song.find(({ id }) => id === Number(data.iSongId))
        if (!song) return refuse('This can not be found.')
        song.plays++
        history.unshift({ history_id: site.newId(), kind: 'song', id: song.id })
      },
      'vtmusic/totalhistory': () => ({
        sTotal: history.filter(({ kind, id }) => catalogue[kind].some(music => music.id === id)).length,
      }),
      'vtmusic/fetch_history': ({ data }) => {
        const found = history.flatMap(({ history_id, kind, id }) => {
          const music = catalogue[kind].find(music => music.id === id)
          const isWanted = data.sType === 'all' || data.sType === kind
          return music && isWanted && isFound(data.sSearch, music.title)
            ? { ...serializeMusic(site, kind, music), sModelType: `vtmusic_${kind}`, history_id }
            : []
        })
        return getPage(found, data.iPage, data.iLimit)
      },
      'vtmusic/removehistory': requireItem(({ iHistoryId }) =>
        history.find(({ history_id }) => history_id === Number(iHistoryId)),
      )(entry => drop(history, entry)),

      'vtmusic/fetch_artist': ({ data }) => {
        const found = artists.filter(
          ({ sTitle, aGenres }) =>
            isFound(data.sSearch, sTitle) && matchesGenre(aGenres as { sTitle: string }[], data.sGenre),
        )
        if (data.sOrder) found.sort((a, b) => a.sTitle.localeCompare(b.sTitle) * (data.sOrder === 'ztoa' ? -1 : 1))
        return getPage(found, data.iPage, data.iLimit).map(artist =>
          data.field ? { iArtistId: artist.iArtistId, sTitle: artist.sTitle, isAdmin: true } : serializeArtist(artist),
        )
      },
      'vtmusic/artistdetail': withArtist(serializeArtist),
      'vtmusic/fetch_genre': ({ data }) =>
        getPage(
          genres.filter(({ sTitle }) => isFound(data.sSearch, sTitle)),
          data.iPage,
          data.iLimit,
        ),

      'vtmusic/getplaylist': ({ data, me }) =>
        catalogue.playlist
          .filter(({ by }) => by === me.iUserId)
          .map(({ id, title, songs }) => ({
            iPlaylistId: id,
            sTitle: title,
            isInPlaylist: findSongIds(data).every(song => songs.includes(song)),
          })),
      'vtmusic/addtoplaylist': requireMusic('playlist')((playlist, { data }) => {
        const songs = findSongIds(data)
        const others = playlist.songs.filter(song => !songs.includes(song))
        playlist.songs = data.sChecked ? [...others, ...songs] : others
        return { message: data.sChecked ? 'Added to your playlist.' : 'Removed from your playlist.' }
      }),
      'vtmusic/createplaylist': ({ data, me }) => {
        const id = site.newId()
        const title = toMarkup(data.iPlaylistName)
        catalogue.playlist.push(
          makeMusic('playlist', id, { by: me.iUserId, title, songs: findSongIds(data), time: now() }),
        )
        return { iPlaylistId: id, message: 'Your playlist was created.' }
      },

      'vtmusic/fetch_faqs': () => questions,
    },
  }
}

export default tunehall
