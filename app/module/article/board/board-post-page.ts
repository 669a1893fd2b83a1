import { BaseController } from '@/global/base/base-controller'
import { ItemLoader } from '@/global/base/load/item-loader'
import { type Count, readInteger } from '@/global/request/values'
import { type English, plural } from '@/global/language/language'
import { toArticleAddress } from '../address'
import { redirectOnRefusal } from '../posts/refusal-redirect'
import { toggleSaved } from '../posts/toggle-saved'
import { BoardPost } from './board-post'
import type { Board } from './boards'

const formatPositiveCount = (number: Count, one: English, many: English) =>
  readInteger(number) ? plural(readInteger(number), one, many) : ''

/** The screen of one post on a board: a picture with its texts. */
export class BoardPostPage extends BaseController {
  readonly post: BoardPost
  readonly loader: ItemLoader
  private readonly board: Board

  constructor(board: Board, id: string) {
    super()
    this.board = board
    this.post = BoardPost.from({ id })
    const refusalSettings = board.getsArticleLinks ? redirectOnRefusal(toArticleAddress(id)) : {}
    this.loader = new ItemLoader(this.post, board.requests.post, { idName: board.idName, ...refusalSettings })
  }

  getCountsText(): string {
    const { view_count, like_count, comment_count } = this.post
    return [
      formatPositiveCount(view_count, '%s View', '%s Views'),
      formatPositiveCount(like_count, '%s Like', '%s Likes'),
      formatPositiveCount(comment_count, '%s Comment', '%s Comments'),
    ]
      .join(' ')
      .trim()
  }

  openMenu(): Promise<void> {
    const run = async () => {
      const isDone = await toggleSaved(this, this.post)
      const isRemoved = isDone && !this.post.isSaved()
      if (isRemoved && this.board.closesWhenRemoved) this.goBack()
    }
    return this.openSheet([{ text: this.post.isSaved() ? 'Remove' : 'Save', run }])
  }
}
