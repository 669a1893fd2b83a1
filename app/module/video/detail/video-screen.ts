import { ItemLoader } from '@/global/base/ItemLoader'
import { $history } from '@/global/navigation/router'
import { CommentThread } from '@/module/comment/comment-thread'
import { Video } from '../model/video'
import { VideoItemCtrl } from '../video-actions'

const data = {
  sParentType: '',
  iParentId: '',
  fields: 'id,title,desc,stats,user,imgNormal,duration,canDelete,canView,canEdit,info,likes,category',
}

/** A video on its own screen. */
export class VideoDetailCtrl extends VideoItemCtrl {
  readonly loader: ItemLoader<Video>
  readonly thread: CommentThread

  constructor(iVideoId: string) {
    const loader = new ItemLoader(Video.from({ iVideoId }), 'video/detail', { data })
    super(loader.item, () => this.onDeleted(), false)
    this.loader = loader
    this.thread = new CommentThread(loader.item)
    loader.openTab()
  }

  private onDeleted(): void {
    $history.splice()
    this.goBack()
  }
}
