import type { Model } from '@/global/base/item/model'

/** A message in a `Thread`. */
export interface Message extends Model {
  /** The member has written it. Set by the thread if the sender's id doesn't tell that. */
  isMine?: boolean
  /** Set while the site doesn't have the message. It stands below all that the site has. */
  unsent?: { status: 'sending' | 'error' }
  /** Messages are sorted by id. This replaces the id of one that has none: with 57.1, it stands after message 57. */
  place?: number
  /** Returns markup. */
  getBody(): string
  getTime(): string
}
