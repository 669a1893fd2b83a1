import { itemDeleted } from '@/global/base/item/item-events'
import { closeKeyboard } from '@/global/device/state'
import { ListController } from '@/global/base/list/list-controller'
import type { Model } from '@/global/base/item/model'
import { readInteger } from '@/global/request/values'
import { byLastId } from '@/global/base/list/paging'
import { type English, t } from '@/global/language/language'
import { $modal } from '@/global/dialog/modal'
import type { Reply } from '@/global/request/reply'
import { type Draft, useDraft } from '@/global/visit/draft'
import { Comment } from './comment'

const PAGE_SIZE = 10

/**
 * The comments of one item: loaded, written and deleted. `CommentList` draws them, `CommentForm` writes them.
 *
 *     const thread = new CommentThread(task, { iNote: 1 })
 *
 * The second argument goes along with loading and posting, for items that have several threads.
 */
export class CommentThread extends ListController<Comment> {
  item: Model
  protected readonly postedText: English | false = 'Comment posted successfully'
  private fields: object

  constructor(item: Model, fields: object = {}) {
    super({
      itemModel: Comment,
      apiService: 'comment/listallcomments',
      query: () => ({
        iItemId: item.getId(),
        sItemType: item.getType(),
        iLastCommentIdViewed: 0,
        iAmountOfComment: PAGE_SIZE,
        ...fields,
      }),
      paging: byLastId('iLastCommentIdViewed'),
      // Otherwise the number on a post could be ahead of what stands under it.
      cache: false,
      // What was posted here stands behind all that others wrote before, also if that comes later.
      order: (a, b) => (a.isPosted || b.isPosted ? readInteger(a.getId()) - readInteger(b.getId()) : 0),
    })
    this.item = item
    this.fields = fields
  }

  /** What the member is writing there, in whichever box. To be called once the item has its id. */
  useDraft(): Draft {
    return useDraft(`comment ${this.item.cacheKey()} ${JSON.stringify(this.fields)}`)
  }

  /** Answers whether the site has saved it. It also shows if the member has left meanwhile and comes back. */
  async onPostComment(sText: string): Promise<boolean> {
    if (!sText) {
      $modal.alert(t('Please enter your comment'))
      return false
    }
    void closeKeyboard()
    const { item, fields } = this
    const data = { aAttachment: {}, ...item.getReference(), sText, ...fields }
    const whenDone = (reply: Reply) => {
      // A page may have brought it already.
      if (reply.iCommentId) this.items.push(...this.createNewRecords([{ ...reply, isPosted: true }]))
      item.iTotalComment = item.getTotalComment() + 1
      // Others may have written before it.
      void this.renew()
    }
    return !!(await this.send('comment/add', data, { anew: true, toast: this.postedText, whenDone }))
  }

  async onItemDelete(comment: Comment): Promise<void> {
    const { item } = this
    // The comments may have been closed by then, and opened again.
    const whenDone = () => {
      if (this.remove(comment.getId())) item.iTotalComment = Math.max(item.getTotalComment() - 1, 0)
      itemDeleted.emit(comment)
    }
    await this.send('comment/remove', comment.getReference(), {
      on: comment,
      ask: 'Are you sure you want to delete this comment?',
      whenDone,
    })
  }
}
