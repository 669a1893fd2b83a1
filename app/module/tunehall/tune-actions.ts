import { type ItemAction, ItemActions } from '@/global/base/item/item-actions'
import { like } from '@/global/base/item/toggle'
import { toAddress } from '@/global/navigation/address'
import { t } from '@/global/language/language'
import { kinds, type Tune } from './tunehall'

/** What can be done with an album, a song or a playlist. */
export class TuneActions extends ItemActions<Tune> {
  private readonly leave: () => unknown

  /** `leave` runs once it is deleted. */
  constructor(item: Tune, leave: () => unknown) {
    super(item)
    this.leave = leave
  }

  /** Its own page has likes in sight. */
  getActions(isPage?: boolean): ItemAction[] {
    const { item } = this
    const kind = item.getKind()
    const { title } = kinds[kind]
    const isOwner = item.isOwner()
    return [
      { text: 'Add to playlist', run: this.onAddToPlaylist, show: kind !== 'playlist' && item.canView() },
      { text: item.isLiked() ? 'Unlike' : 'Like', run: this.onLike, show: !isPage },
      { text: 'Share', run: this.onItemShare, show: !isPage },
      { text: 'Report', run: this.onItemReport, show: kind !== 'song' && !isOwner },
      { text: `Edit ${title}`, run: this.onEdit, show: isOwner && item.canEdit() },
      {
        text: `Delete ${title}`,
        api: `vtmusic/${kind}delete`,
        ask: `Are you sure you want to delete this ${kind}?`,
        toast: false,
        next: this.leave,
        show: isOwner && item.canDelete(),
        destructive: true,
      },
    ]
  }

  onItemSetting(): Promise<void> {
    return this.openMenu(this.getActions())
  }
  onPageSetting(): Promise<void> {
    return this.openMenu(this.getActions(true))
  }

  onLike() {
    const { item } = this
    const { title } = kinds[item.getKind()]
    const done = item.isLiked() ? 'unliked' : 'liked'
    return this.toggle({ ...like, options: { toast: t(`${title} ${done} successfully`) } })
  }
  onAddToPlaylist(): void {
    const kind = this.item.getKind()
    this.goToPage(toAddress('vtmusic_addplaylist', this.item.getId(), `vtmusic_${kind}`))
  }
  onEdit(): void {
    this.goToPage(toAddress(`vtmusic_${this.item.getKind()}`, this.item.getId(), 'edit'))
  }
}
