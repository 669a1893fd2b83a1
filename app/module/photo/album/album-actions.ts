import { type ItemAction, ItemController } from '@/global/base/item/item-controller'
import { toAddress } from '@/global/navigation/address'
import { getPerm } from '@/global/session/permissions'
import type { Album } from './album'

/** What can be done with an album, in a list or on its own screen. */
export class AlbumActions extends ItemController<Album> {
  /** `kind` tells the site what kind of album it deletes. */
  constructor(
    item: Album,
    private readonly kind: object = { sItemType: item.getType() },
  ) {
    super(item)
  }

  override getActions(): ItemAction[] {
    const { item } = this
    const isOwner = item.isOwner()
    return [
      {
        text: 'Edit Album',
        address: toAddress('albums', 'edit', item.getId(), item.getType()),
        show: isOwner && getPerm('album.edit'),
      },
      this.deletion({
        text: 'Delete Album',
        api: 'photo/albumdelete',
        data: this.kind,
        ask: 'Are you sure you want to delete this album?',
        show: isOwner && getPerm('album.delete'),
      }),
      { text: 'Report', run: this.onItemReport, show: !isOwner },
    ]
  }
}
