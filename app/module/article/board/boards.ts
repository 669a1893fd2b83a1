import { isSet } from '@/global/request/values'
import type { English } from '@/global/language/language'
import { $viewer } from '@/global/session/viewer'
import { toArticle } from '../address'

/** What sets one board of pictures apart from another. */
export interface Board {
  address: string
  /** A post's address is this and its id, that of the form for a new one this and "add". */
  postAddress: string
  postTitle: English
  requests: { list: string; add: string; post: string }
  /** The name of a post's id in the request for it. */
  idName: string
  formTitle: English
  newPostData?: object
  canAdd: () => boolean
  /** Removing a post from the board also closes its screen. */
  closesRemoved?: boolean
  /** The article to open where no post has the id: links to articles may lead here. */
  toArticle?: (id: unknown) => string
}

export const visionBoard: Board = {
  address: '#/app/goal/boards',
  postAddress: '#/app/goal/board/',
  postTitle: 'Vision Board',
  requests: { list: 'goal/boardFetch', add: 'goal/boardAdd', post: 'goal/boardItem' },
  idName: 'iBoardId',
  formTitle: 'Post To Vision Board',
  canAdd: () => true,
  closesRemoved: true,
}

export const quotes: Board = {
  address: '#/app/goal/clipboards',
  postAddress: '#/app/goal/clipboard/',
  postTitle: 'Quotes',
  requests: { list: 'goal/clipboardFetch', add: 'goal/clipboardAdd', post: 'goal/clipboardItem' },
  idName: 'iClipboardId',
  formTitle: 'Post To Clipboard',
  newPostData: { sWebsite: '' },
  toArticle,
  canAdd: () => isSet($viewer.get('bAdmin')),
}
