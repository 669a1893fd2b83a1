import { musicOf, serializeMusic, serializeSongs, type SiteMusic } from '../content/music.ts'
import { isFound, page, requireItem, type SitePart } from '../site.ts'

/** The site's simple playlists, which its requests call albums. Some belong to an older package and have another type. */
const music: SitePart = site => {
  const { playlist: playlists } = musicOf(site)
  const withPlaylist = requireItem(({ iAlbumId }) => playlists.find(({ id }) => id === Number(iAlbumId)))
  const serialize = (playlist: SiteMusic) => {
    const sModelType = playlist.id % 2 ? 'music_playlist' : 'songloft_album'
    const { iPlaylistId: iAlbumId, ...shown } = serializeMusic(site, 'playlist', playlist, sModelType)
    return { ...shown, iAlbumId, sModelType }
  }

  return {
    requests: {
      'album/fetch': ({ data, me }) => {
        const found = playlists
          .filter(({ by }) => data.sView !== 'my' || by === me.iUserId)
          .filter(({ title }) => isFound(data.sSearch, title))
          .sort((a, b) => (data.sOrder === 'popular' ? b.plays - a.plays : b.time - a.time))
        return page(found, data.iPage, data.iLimit).map(serialize)
      },
      'vtbusinesspages/fetch_playlists': ({ data }) => {
        const parent = `vtbusinesspages_business ${data.iBusinessId}`
        return page(
          playlists.filter(playlist => playlist.parent === parent),
          data.iPage,
          data.iLimit,
        ).map(serialize)
      },
      'album/detail': withPlaylist(playlist => ({
        ...serialize(playlist),
        aSongs: serializeSongs(site, playlist).map(({ iSongId: _, ...song }) => song),
      })),
    },
  }
}

export default music
