import { itemDeleted, itemOutdated } from '@/global/base/item/item-events'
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
 * Returns the member's draft of a comment on this item. All text boxes for it share the draft. The item's id must be known.
 * `fields` are those of the `CommentThread`.
 */
export const useCommentDraft = (item: Model, fields: object = {}): Draft =>
  useDraft(`comment ${item.cacheKey()} ${JSON.stringify(fields)}`)

/**
 * Loads, adds and deletes the comments of an item. `CommentList` shows them, `CommentForm` has the text box.
 *
 *     const thread = new CommentThread(photo)
 *
 * If an item has several threads of comments, `fields` tells the site which one: they're added to each request.
 */
export class CommentThread extends ListController<Comment> {
  item: Model
  /** The message after the site has saved a comment. */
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
      // Not cached: the item shows the number of its comments, and a cached list might lack the latest ones.
      cache: false,
      // With 0, the comments stay in the site's order. Only one that the member has just added is sorted by its id, because
      // older ones by others may be loaded after it.
      compare: (a, b) => {
        const isNew = a.isPosted || b.isPosted
        return isNew ? readInteger(a.getId()) - readInteger(b.getId()) : 0
      },
    })
    this.item = item
    this.fields = fields
  }

  useDraft(): Draft {
    return useCommentDraft(this.item, this.fields)
  }

  /**
   * Adds a comment, and returns whether the site has saved it. It's also added to the list if the member has left the
   * screen by then, because they may come back.
   */
  async onPostComment(sText: string): Promise<boolean> {
    if (!sText) {
      $modal.alert(t('Please enter your comment'))
      return false
    }
    void closeKeyboard()
    const { item, fields } = this
    // `aAttachment` is a part of this request, but always empty.
    const data = { aAttachment: {}, ...item.getReference(), sText, ...fields }
    const onSuccess = (reply: Reply) => {
      // If the list has already loaded the new comment, it isn't added again.
      if (reply.iCommentId) this.items.push(...this.createNewRecords([{ ...reply, isPosted: true }]))
      item.iTotalComment = item.getTotalComment() + 1
      // Others may have written just before this one. So their comments are loaded, and the item's number of comments.
      void this.reloadIfOutdated()
      itemOutdated.emit(item)
    }
    const reply = await this.send('comment/add', data, { evenIfPending: true, toast: this.postedText, onSuccess })
    return !!reply
  }

  /** Deletes a comment if the member confirms it. */
  async onItemDelete(comment: Comment): Promise<void> {
    const { item } = this
    const onSuccess = () => {
      const isRemoved = this.remove(comment.getId())
      if (isRemoved) item.iTotalComment = Math.max(item.getTotalComment() - 1, 0)
      // Also removes it from other lists: if the comments were closed and opened again meanwhile, they're in a new one.
      itemDeleted.emit(comment)
    }
    await this.send('comment/remove', comment.getReference(), {
      record: comment,
      ask: 'Are you sure you want to delete this comment?',
      onSuccess,
    })
  }
}
