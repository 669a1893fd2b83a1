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

/** Adds an album or a song to a playlist, or removes it if `sChecked` is false. */
const CHANGE_PLAYLIST = 'vtmusic/addtoplaylist'

const getNameError = (name: string) => {
  if (isEmpty(name)) return 'Please add title for playlist'
  return name.length > 128 && 'Please enter Title no more than 128 characters.'
}

/** Adds an album or a song to the member's playlists. Those that have it already are ticked. */
export class AddToPlaylist extends BaseController {
  playlists: TunePlaylist[] = []
  readonly loader: Loader<unknown>
  /** Sent with every request. `iPlaylistId` is the playlist that was created here last. */
  private readonly item: { iItemId: string; sType: string; iPlaylistId: Id; sChecked: boolean }
  /** That playlist contains the item, even if a response doesn't say so yet. False once the member has tapped it. */
  private isNewTicked = false

  constructor(iItemId: string, sType: string) {
    super()
    this.item = { iItemId, sType, iPlaylistId: 0, sChecked: true }
    this.loader = new Loader('vtmusic/getplaylist', this.item, { method: 'post', onReply: this.mergePlaylists })
  }

  private mergePlaylists(reply: unknown): void {
    for (const { iPlaylistId, sTitle, isInPlaylist } of readList(reply)) {
      const known = this.playlists.find(other => isSameId(other.iPlaylistId, iPlaylistId))
      const isNew = isSameId(iPlaylistId, this.item.iPlaylistId)
      const playlist = { iPlaylistId, sTitle, isTicked: isSet(isInPlaylist) || (isNew && this.isNewTicked) }
      if (known) renewRecord(known, playlist)
      else this.playlists.push(playlist)
    }
  }

  async togglePlaylist(playlist: TunePlaylist): Promise<void> {
    if (isSameId(playlist.iPlaylistId, this.item.iPlaylistId)) this.isNewTicked = false
    const data = ({ iPlaylistId }: TunePlaylist, sChecked: boolean) => ({ ...this.item, iPlaylistId, sChecked })
    const options = { toast: SITE_MESSAGE, toastsRefusal: true }
    await toggle(playlist, { on: CHANGE_PLAYLIST, off: CHANGE_PLAYLIST, flag: 'isTicked', data }, options)
  }

  openPlaylistForm(): Promise<void> {
    return openForm(
      {
        heading: 'Add to new playlist',
        button: 'Save',
        api: 'vtmusic/createplaylist',
        data: { iPlaylistName: '', ...this.item },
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
    this.item.iPlaylistId = iPlaylistId
    this.isNewTicked = true
    this.mergePlaylists([{ iPlaylistId, sTitle: escapeHTML(name), isInPlaylist: true }])
  }
}
