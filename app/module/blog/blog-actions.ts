import { type ItemAction, ItemController } from '@/global/base/item/item-controller'
import type { Toggle } from '@/global/base/item/toggle'
import { toAddress } from '@/global/navigation/address'
import { SITE_MESSAGE } from '@/global/request/send'
import type { Blog } from './blog'

const subscription: Toggle<Blog> = {
  on: 'blog/add_subscription',
  off: 'blog/remove_subscription',
  flag: 'bIsSubscribed',
  data: blog => ({ iUserId: blog.getPosterId() }),
  options: { toast: SITE_MESSAGE },
}

/** The actions in a blog entry's menu, in lists and on the entry's own page. */
export class BlogActions extends ItemController<Blog> {
  override getActions(): ItemAction[] {
    const { item } = this
    const isOwner = item.isOwner()
    return [
      {
        text: item.isSubscribe() ? 'Unsubscribe' : 'Subscribe',
        run: () => this.toggle(subscription),
        show: !isOwner,
      },
      { text: 'Report', run: this.onItemReport, show: !isOwner },
      { text: 'Publish', api: 'blog/publish', onSuccess: () => void (item.bIsDraft = false), show: item.canPublish() },
      { text: 'Edit Blog', address: toAddress('blog', item.getId(), 'edit'), show: item.canEdit() },
      this.deletion({
        text: 'Delete Blog',
        api: 'blog/delete',
        ask: 'Are you sure you want to delete this blog entry?',
        show: item.canDelete(),
      }),
    ]
  }
}
