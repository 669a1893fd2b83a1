import { type ItemAction, ItemController } from '@/global/base/item/item-controller'
import { like } from '@/global/base/item/toggle'
import { toAddress } from '@/global/navigation/address'
import { kinds, type Tune } from './tune'

/** The actions in the menu of an album, a song or a playlist. */
export class TuneActions extends ItemController<Tune> {
  /** The menu of a page (`isPage`) lacks liking and sharing, because the page has buttons for them. */
  override getActions(isPage?: boolean): ItemAction[] {
    const { item } = this
    const id = item.getId()
    const kind = item.getKind()
    const { texts } = kinds[kind]
    const isOwner = item.isOwner()
    return [
      {
        text: 'Add to playlist',
        address: toAddress('vtmusic_addplaylist', id, `vtmusic_${kind}`),
        show: kind !== 'playlist' && item.canView(),
      },
      { text: item.isLiked() ? 'Unlike' : 'Like', run: this.toggleLike, show: !isPage },
      { text: 'Share', run: this.onItemShare, show: !isPage },
      { text: 'Report', run: this.onItemReport, show: kind !== 'song' && !isOwner },
      { text: texts.edit, address: toAddress(`vtmusic_${kind}`, id, 'edit'), show: isOwner && item.canEdit() },
      this.deletion({
        text: texts.delete,
        api: `vtmusic/${kind}delete`,
        ask: texts.askDelete,
        show: isOwner && item.canDelete(),
      }),
    ]
  }

  toggleLike() {
    const { item } = this
    const { liked, unliked } = kinds[item.getKind()].texts
    return this.toggle({ ...like, options: { toast: item.isLiked() ? unliked : liked } })
  }
}
