import { type ItemAction, ItemActions } from '@/global/base/item/item-actions'
import type { Toggle } from '@/global/base/item/toggle'
import { toAddress } from '@/global/navigation/address'
import type { Blog } from './blog'

const subscription: Toggle<Blog> = {
  on: 'blog/add_subscription',
  off: 'blog/remove_subscription',
  flag: 'bIsSubscribed',
  data: blog => ({ iUserId: blog.getPosterId() }),
  // What the site says to it is shown.
  options: { toast: undefined },
}

/** What can be done with an entry, in a list or on its own screen. */
export class BlogActions extends ItemActions<Blog> {
  /** `leave` runs once the entry is deleted. */
  constructor(
    item: Blog,
    private readonly leave: () => unknown,
  ) {
    super(item)
  }

  getActions(): ItemAction[] {
    const { item } = this
    const isOwner = item.isOwner()
    return [
      {
        text: item.isSubscribe() ? 'Unsubscribe' : 'Subscribe',
        run: () => this.toggle(subscription),
        show: !isOwner,
      },
      { text: 'Report', run: this.onItemReport, show: !isOwner },
      { text: 'Publish', api: 'blog/publish', keep: () => void (item.bIsDraft = false), show: item.canPublish() },
      { text: 'Edit Blog', run: this.onEdit, show: item.canEdit() },
      {
        text: 'Delete Blog',
        api: 'blog/delete',
        ask: 'Are you sure you want to delete this blog entry?',
        toast: false,
        next: this.leave,
        show: item.canDelete(),
        destructive: true,
      },
    ]
  }

  onItemSetting(): Promise<void> {
    return this.openMenu(this.getActions())
  }

  onEdit(): void {
    this.goToPage(toAddress('blog', this.item.getId(), 'edit'))
  }
}
