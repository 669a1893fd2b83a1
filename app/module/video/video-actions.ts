import { ItemActions } from '@/global/base/item/item-actions'
import { toAddress } from '@/global/navigation/address'
import { getPerm } from '@/global/session/permissions'
import type { Video } from './model/video'

/** What can be done with a video, in a list or on its own screen. */
export class VideoActions extends ItemActions<Video> {
  /** `leave` runs once the video is deleted. `says`: the site's own words for that are shown. */
  constructor(
    item: Video,
    private readonly leave: () => void,
    private readonly says = true,
  ) {
    super(item)
  }

  onItemSetting(): Promise<void> {
    const isOwner = this.item.isOwner()
    return this.openMenu([
      { text: 'Share', run: this.onItemShare },
      {
        text: 'Delete this video',
        api: 'video/delete',
        ask: 'Do you want to delete this video?',
        next: this.leave,
        show: isOwner && getPerm('video.delete'),
        destructive: true,
        ...(!this.says && { toast: false }),
      },
      { text: 'Edit this video', run: this.onItemEdit, show: isOwner && getPerm('video.edit') },
      { text: 'Report this video', run: this.onItemReport, show: !isOwner },
    ])
  }

  onItemEdit(): void {
    this.goToPage(toAddress('videos', 'edit', this.item.getId()))
  }
}
