import { type ItemAction, ItemController } from '@/global/base/item/item-controller'
import { toAddress } from '@/global/navigation/address'
import { SITE_MESSAGE } from '@/global/request/send'
import { getPerm } from '@/global/session/permissions'
import { openRatingForm } from './rating-form'
import type { Video } from './video'

/** The actions in a video's menu, in lists and on the video's own page. */
export class VideoActions extends ItemController<Video> {
  override getActions(isPage?: boolean): ItemAction[] {
    const { item } = this
    const isOwner = item.isOwner()
    return [
      { text: 'Share', run: this.onItemShare },
      { text: 'Rate this video', run: () => openRatingForm(item), show: isPage && item.canRate() },
      this.deletion({
        text: 'Delete this video',
        api: 'video/delete',
        ask: 'Do you want to delete this video?',
        // On the video's own page, it's enough that the page closes.
        toast: isPage ? false : SITE_MESSAGE,
        show: isOwner && getPerm('video.delete'),
      }),
      {
        text: 'Edit this video',
        address: toAddress('videos', 'edit', item.getId()),
        show: isOwner && getPerm('video.edit'),
      },
      { text: 'Report this video', run: this.onItemReport, show: !isOwner },
    ]
  }
}
