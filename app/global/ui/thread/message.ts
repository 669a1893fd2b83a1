import type { Model } from '@/global/base/item/model'

/** A message in a `Thread`. */
export interface Message extends Model {
  /** Set by the thread, if the id of the sender doesn't tell that the member has written it. */
  isMine?: boolean
  /** What becomes of it, if the site doesn't have it yet. It stands behind all that the site has. */
  unsent?: { status: 'sending' | 'error' }
  /** For a message without an id: its place between the ids of the others. */
  place?: number
  /** Markup. */
  getBody(): string
  getTime(): string
}
