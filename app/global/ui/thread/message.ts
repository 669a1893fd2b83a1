import type { Model } from '@/global/base/item/model'

/** What a thread draws of each message. */
export interface Message extends Model {
  /** The thread says whether the member wrote it, where its sender doesn't. */
  isMine?: boolean
  /** Written here just now: there may be others before it that haven't come yet. */
  isPosted?: boolean
  /** Where it stands among the others' ids, for what has none. */
  place?: number
  /** Markup. */
  getBody(): string
  getTime(): string
}
