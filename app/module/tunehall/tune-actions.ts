import { type ItemAction, ItemController } from '@/global/base/item/item-controller'
import { like } from '@/global/base/item/toggle'
import { toAddress } from '@/global/navigation/address'
import { t } from '@/global/language/language'
import { kinds, type Tune } from './tune'

/** What can be done with an album, a song or a playlist. */
export class TuneActions extends ItemController<Tune> {
  /** `isPage`: the screen shows likes and sharing already. */
  override getActions(isPage?: boolean): ItemAction[] {
    const { item } = this
    const [id, kind] = [item.getId(), item.getKind()]
    const { title } = kinds[kind]
    const isOwner = item.isOwner()
    return [
      {
        text: 'Add to playlist',
        address: toAddress('vtmusic_addplaylist', id, `vtmusic_${kind}`),
        show: kind !== 'playlist' && item.canView(),
      },
      { text: item.isLiked() ? 'Unlike' : 'Like', run: this.onLike, show: !isPage },
      { text: 'Share', run: this.onItemShare, show: !isPage },
      { text: 'Report', run: this.onItemReport, show: kind !== 'song' && !isOwner },
      { text: `Edit ${title}`, address: toAddress(`vtmusic_${kind}`, id, 'edit'), show: isOwner && item.canEdit() },
      this.deletion({
        text: `Delete ${title}`,
        api: `vtmusic/${kind}delete`,
        ask: `Are you sure you want to delete this ${kind}?`,
        show: isOwner && item.canDelete(),
      }),
    ]
  }

  onLike() {
    const { item } = this
    const { title } = kinds[item.getKind()]
    const done = item.isLiked() ? 'unliked' : 'liked'
    return this.toggle({ ...like, options: { toast: t(`${title} ${done} successfully`) } })
  }
}
