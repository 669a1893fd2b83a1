import type { Model } from '@/global/base/item/model'

/** A message in a `Thread`. */
export interface Message extends Model {
  /** True if the signed-in member has written the message. Only set if the sender's id doesn't tell that. */
  isMine?: boolean
  /** Set until the message has reached the site. Until then, it stands below all others. */
  unsent?: { status: 'sending' | 'error' }
  /** Messages are sorted by id, or by this if it's set. A separator without an id gets 57.1, to stand after message 57. */
  place?: number
  /** Returns markup. */
  getBody(): string
  getTime(): string
}

export const isOwnMessage = (message: Message): boolean => message.isMine ?? message.isOwner()
