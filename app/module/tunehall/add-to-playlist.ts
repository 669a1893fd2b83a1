import { BaseController } from '@/global/base/base-controller'
import { openForm } from '@/global/base/form/open-form'
import { Loader } from '@/global/base/load/loader'
import { type Id, isSameId, isSet, readList, type Text } from '@/global/request/values'
import { send } from '@/global/request/send'
import { escapeHTML } from '@/global/text/markup'
import { isEmpty } from '@/global/text/validator'

interface TunePlaylist {
  iPlaylistId: Id
  sTitle?: Text
  isTicked: boolean
  /** Whether the site has it in the playlist. */
  isIn: boolean
  isProcessing?: boolean
}

const checkName = (name: string) => {
  if (isEmpty(name)) return 'Please add title for playlist'
  return name.length > 128 && 'Please enter Title no more than 128 characters.'
}

/** The member's playlists, and which of them have an album or a song. */
export class AddToPlaylist extends BaseController {
  playlists: TunePlaylist[] = []
  readonly loader: Loader<unknown>
  /** Sent with every request. `iPlaylistId` is the playlist that was made here last. */
  private readonly item: { iItemId: string; sType: string; iPlaylistId: Id; sChecked: boolean }

  constructor(iItemId: string, sType: string) {
    super()
    this.item = { iItemId, sType, iPlaylistId: 0, sChecked: true }
    this.loader = new Loader('vtmusic/getplaylist', this.item, { method: 'post', once: true, take: this.take })
  }

  private take(reply: unknown): void {
    for (const { iPlaylistId, sTitle, isInPlaylist } of readList(reply)) {
      if (this.playlists.some(playlist => isSameId(playlist.iPlaylistId, iPlaylistId))) continue
      const isIn = isSet(isInPlaylist)
      this.playlists.push({ iPlaylistId, sTitle, isTicked: isIn, isIn })
    }
  }

  /** A tap during the request of an earlier one is sent after it, even if the screen has closed by then. */
  async tick(playlist: TunePlaylist): Promise<void> {
    playlist.isTicked = !playlist.isTicked
    if (playlist.isProcessing) return
    playlist.isProcessing = true
    while (playlist.isTicked !== playlist.isIn) {
      const sChecked = playlist.isTicked
      const isLate = this.closed
      await send(
        'vtmusic/addtoplaylist',
        { ...this.item, iPlaylistId: playlist.iPlaylistId, sChecked },
        {
          whenDone: () => (playlist.isIn = sChecked),
          toastsRefusal: true,
          quiet: isLate,
          isClosed: () => this.closed && !isLate,
        },
      )
      if (playlist.isIn !== sChecked) playlist.isTicked = playlist.isIn
    }
    playlist.isProcessing = false
  }

  add(): Promise<void> {
    return openForm(
      {
        heading: 'Add to new playlist',
        button: 'Save',
        api: 'vtmusic/createplaylist',
        data: { iPlaylistName: '', ...this.item },
        fields: [{ name: 'iPlaylistName', label: 'Playlist name', bare: true, check: checkName }],
        sending: { toastsRefusal: true },
        // Added at once: a reload might fail, and the member would make the playlist twice.
        whenDone: ({ iPlaylistId }, { iPlaylistName }) => {
          if (!iPlaylistId) return void this.loader.refresh()
          this.item.iPlaylistId = iPlaylistId
          this.take([{ iPlaylistId, sTitle: escapeHTML(iPlaylistName), isInPlaylist: true }])
        },
      },
      'Close',
    )
  }
}
