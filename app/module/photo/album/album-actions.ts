import { type ItemAction, ItemController } from '@/global/base/item/item-controller'
import { toAddress } from '@/global/navigation/address'
import { getPerm } from '@/global/session/permissions'
import type { Album } from './album'

/** The actions in an album's menu, in lists and on the album's own page. */
export class AlbumActions extends ItemController<Album> {
  /**
   * `typeData` is sent when the album is deleted, because the site has several types of albums. The album's own page sends
   * the type from its address, if there is one.
   */
  constructor(
    item: Album,
    private readonly typeData: { sItemType?: string } = { sItemType: item.getType() },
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
        data: this.typeData,
        ask: 'Are you sure you want to delete this album?',
        show: isOwner && getPerm('album.delete'),
      }),
      { text: 'Report', run: this.onItemReport, show: !isOwner },
    ]
  }
}
