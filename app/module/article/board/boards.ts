import { isSet } from '@/global/request/values'
import type { English } from '@/global/language/language'
import { $viewer } from '@/global/session/viewer'

/** The settings of a board. Both boards, the vision board and the quotes, are a grid of pictures. */
export interface Board {
  address: string
  /** The address of a post, without its id at the end. With "add" at the end, it's the form for a new post. */
  postAddress: string
  postTitle: English
  requests: { list: string; add: string; post: string }
  /** The parameter for a post's id in `requests.post`. */
  idName: string
  formTitle: English
  /** Sent with a new post, in addition to what the member enters. */
  newPostData?: object
  canAdd: () => boolean
  /** The screen of a post closes when the member removes the post from the board. */
  closesWhenRemoved?: boolean
  /** Links to articles may lead to this board. So if it has no post with the id, the article with that id opens. */
  getsArticleLinks?: boolean
}

export const visionBoard: Board = {
  address: '#/app/goal/boards',
  postAddress: '#/app/goal/board/',
  postTitle: 'Vision Board',
  requests: { list: 'goal/boardFetch', add: 'goal/boardAdd', post: 'goal/boardItem' },
  idName: 'iBoardId',
  formTitle: 'Post To Vision Board',
  canAdd: () => true,
  closesWhenRemoved: true,
}

/** The site calls this board the clipboard. */
export const quotes: Board = {
  address: '#/app/goal/clipboards',
  postAddress: '#/app/goal/clipboard/',
  postTitle: 'Quotes',
  requests: { list: 'goal/clipboardFetch', add: 'goal/clipboardAdd', post: 'goal/clipboardItem' },
  idName: 'iClipboardId',
  formTitle: 'Post To Clipboard',
  newPostData: { sWebsite: '' },
  getsArticleLinks: true,
  canAdd: () => isSet($viewer.get('bAdmin')),
}
