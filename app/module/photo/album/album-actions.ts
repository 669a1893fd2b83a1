import { ItemActions } from '@/global/base/item/item-actions'
import { toAddress } from '@/global/navigation/address'
import { getPerm } from '@/global/session/permissions'
import type { Album } from '../model/album'

/** What can be done with an album, in a list or on its own screen. */
export class AlbumActions extends ItemActions<Album> {
  private readonly leave: () => void
  private readonly kind: object

  /** `leave` runs once the album is deleted. `kind` tells the site what kind of album that is. */
  constructor(item: Album, leave: () => void, kind: object = { sItemType: item.getType() }) {
    super(item)
    this.leave = leave
    this.kind = kind
  }

  onItemSetting(): Promise<void> {
    const isOwner = this.item.isOwner()
    return this.openMenu([
      { text: 'Edit Album', run: this.onItemEdit, show: isOwner && getPerm('album.edit') },
      {
        text: 'Delete Album',
        api: 'photo/albumdelete',
        data: this.kind,
        ask: 'Are you sure you want to delete this album?',
        toast: false,
        next: this.leave,
        show: isOwner && getPerm('album.delete'),
        destructive: true,
      },
      { text: 'Report', run: this.onItemReport, show: !isOwner },
    ])
  }

  onItemEdit(): void {
    this.goToPage(toAddress('albums', 'edit', this.item.getId(), this.item.getType()))
  }
}
