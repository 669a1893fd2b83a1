import { isSet } from '@/global/base/item/values'
import { $viewer } from '@/global/session/viewer'
import { toArticle } from '../channel/address'

/** What sets one board of pictures apart from another. */
export interface Board {
  /** Of its posts. */
  title: string
  address: string
  /** Of a post; the new one is "add". */
  postAddress: string
  requests: { list: string; add: string; post: string }
  /** Of the form for a new post. */
  addTitle: string
  /** What goes along with one. */
  sent?: object
  canAdd: () => boolean
  /** A post that is no longer saved closes. */
  closesRemoved?: boolean
  /** What else a post's id may stand for: its address. */
  toOther?: (id: unknown) => string
}

export const visionBoard: Board = {
  title: 'Vision Board',
  address: '#/app/goal/boards',
  postAddress: '#/app/goal/board/',
  requests: { list: 'goal/boardFetch', add: 'goal/boardAdd', post: 'goal/boardItem' },
  addTitle: 'Post To Vision Board',
  canAdd: () => true,
  closesRemoved: true,
}

export const quotes: Board = {
  title: 'Quotes',
  address: '#/app/goal/clipboards',
  postAddress: '#/app/goal/clipboard/',
  requests: { list: 'goal/clipboardFetch', add: 'goal/clipboardAdd', post: 'goal/clipboardItem' },
  addTitle: 'Post To Clipboard',
  sent: { sWebsite: '' },
  toOther: toArticle,
  canAdd: () => isSet($viewer.get('bAdmin')),
}
