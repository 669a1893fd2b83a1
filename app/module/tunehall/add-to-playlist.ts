import { BaseController } from '@/global/base/base-controller'
import { openForm } from '@/global/base/form/open-form'
import { toggle } from '@/global/base/item/toggle'
import { Loader } from '@/global/base/load/loader'
import { renewRecord } from '@/global/request/records'
import { type Id, isSameId, isSet, readList, type Text } from '@/global/request/values'
import { SITE_MESSAGE } from '@/global/request/send'
import { escapeHTML } from '@/global/text/markup'
import { isEmpty } from '@/global/text/validator'

interface TunePlaylist {
  iPlaylistId: Id
  sTitle?: Text
  isTicked: boolean
}

const getNameError = (name: string) => {
  if (isEmpty(name)) return 'Please add title for playlist'
  return name.length > 128 && 'Please enter Title no more than 128 characters.'
}

/** Adds an album or a song to the member's playlists. Those that have it already are ticked. */
export class AddToPlaylist extends BaseController {
  playlists: TunePlaylist[] = []
  readonly loader: Loader<unknown>
  /** Sent with every request, also when `loader` reloads. `iPlaylistId` is the playlist that was created here last. */
  private readonly sentData: { iItemId: string; sType: string; iPlaylistId: Id; sChecked: boolean }
  /**
   * The ids of the playlists that were created here, and haven't been tapped since. They contain the item, even if a response
   * doesn't say so yet.
   */
  private readonly newPlaylists = new Set<string>()

  constructor(iItemId: string, sType: string) {
    super()
    this.sentData = { iItemId, sType, iPlaylistId: 0, sChecked: true }
    this.loader = new Loader('vtmusic/getplaylist', this.sentData, { method: 'post', onReply: this.mergePlaylists })
  }

  private mergePlaylists(reply: unknown): void {
    for (const { iPlaylistId, sTitle, isInPlaylist } of readList(reply)) {
      const isTicked = isSet(isInPlaylist) || this.newPlaylists.has(String(iPlaylistId))
      const playlist = { iPlaylistId, sTitle, isTicked }
      const known = this.playlists.find(other => isSameId(other.iPlaylistId, iPlaylistId))
      if (known) renewRecord(known, playlist)
      else this.playlists.push(playlist)
    }
  }

  async togglePlaylist(playlist: TunePlaylist): Promise<void> {
    this.newPlaylists.delete(String(playlist.iPlaylistId))
    // The same request adds the item and removes it. `sChecked` says which of the two is meant.
    const api = 'vtmusic/addtoplaylist'
    await toggle(playlist, {
      on: api,
      off: api,
      flag: 'isTicked',
      data: ({ iPlaylistId }, sChecked) => ({ ...this.sentData, iPlaylistId, sChecked }),
      options: { toast: SITE_MESSAGE, toastsRefusal: true },
    })
  }

  openNewPlaylistForm(): Promise<void> {
    return openForm(
      {
        heading: 'Add to new playlist',
        button: 'Save',
        api: 'vtmusic/createplaylist',
        data: { iPlaylistName: '', ...this.sentData },
        fields: [{ name: 'iPlaylistName', label: 'Playlist name', labelInside: true, validate: getNameError }],
        sendOptions: { toastsRefusal: true },
        onSuccess: ({ iPlaylistId }, { iPlaylistName }) => {
          if (iPlaylistId) this.showNewPlaylist(iPlaylistId, iPlaylistName)
          else void this.loader.reloadIfOutdated()
        },
      },
      'Close',
    )
  }

  /** Lists a new playlist without a reload, because that might fail, and the member would create the playlist again. */
  private showNewPlaylist(iPlaylistId: Id, name: string): void {
    this.sentData.iPlaylistId = iPlaylistId
    this.newPlaylists.add(String(iPlaylistId))
    this.mergePlaylists([{ iPlaylistId, sTitle: escapeHTML(name) }])
  }
}
