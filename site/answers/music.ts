import { musicOf, serializeMusic, serializeSongs, type SiteMusic } from '../content/music.ts'
import { getPage, isFound, requireItem, type SitePart } from '../site.ts'

/** The site's playlists, which its requests call albums. The type of each says to which of the site's packages it belongs. */
const music: SitePart = site => {
  const { playlist: playlists } = musicOf(site)
  const withPlaylist = requireItem(({ iAlbumId }) => playlists.find(({ id }) => id === Number(iAlbumId)))
  const serializePlaylist = (playlist: SiteMusic) => {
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
        return getPage(found, data.iPage, data.iLimit).map(serializePlaylist)
      },
      'vtbusinesspages/fetch_playlists': ({ data }) => {
        const parent = `vtbusinesspages_business ${data.iBusinessId}`
        return getPage(
          playlists.filter(playlist => playlist.parent === parent),
          data.iPage,
          data.iLimit,
        ).map(serializePlaylist)
      },
      'album/detail': withPlaylist(playlist => ({
        ...serializePlaylist(playlist),
        aSongs: serializeSongs(site, playlist).map(({ iSongId: _, ...song }) => song),
      })),
    },
  }
}

export default music
