import dayjs from 'dayjs'
import { Model } from '@/global/base/item/model'
import { type Id, type Text } from '@/global/request/values'
import { t } from '@/global/language/language'
import { CLOCK, unixFormat } from '@/global/text/dates'
import { ensureMarkup } from '@/global/text/markup'
import type { Outgoing } from '../client/outgoing'
import type { ChatRow } from './chat-thread'

export class ChatMessage extends Model implements ChatRow {
  override idAttribute = 'iMessageId'
  override sModelType = 'chat_message'

  declare place?: number
  declare iMessageId?: Id
  declare sMessage?: Text
  declare sSenderImage?: string
  declare unsent?: Outgoing

  override getPosterId(): Id {
    return this.iSenderId
  }
  override getPosterImageSrc(): string {
    return this.sSenderImage || ''
  }
  /** Returns markup. An empty message gets a space, so that its bubble has the height of a line. */
  getBody(): string {
    // The site turns ":D" into a picture, but may leave line breaks as they were typed.
    return ensureMarkup(this.sMessage).replace(/(?:<br ?\/?>)?\r?\n/gi, '<br>') || '&nbsp;'
  }
  /** "sending" or "error" for a message that the server doesn't have yet, otherwise empty. */
  getStatus(): string {
    return this.unsent?.status ?? ''
  }
  /** Returns the time, or that the message is being sent or wasn't delivered. */
  getTime(): string {
    if (this.getStatus() === 'sending') return t('Sending...')
    if (this.getStatus() === 'error') return t('Message was not delivered')
    return unixFormat(this.getTimestamp() / 1000, `ll ${CLOCK}`)
  }
}

const LONGEST_PAUSE_IN_CLUSTER = 3 * 60_000

/**
 * Messages by the same sender on the same day form a group, with the time above it. Those that follow each other quickly form
 * a cluster in the group. Returns undefined for a message that begins neither.
 */
export function findBlockStart(message: ChatMessage, previous?: ChatMessage): 'group' | 'cluster' | undefined {
  const [time, previousTime] = [message.getTimestamp(), previous?.getTimestamp() ?? 0]
  const isSameGroup =
    previous &&
    dayjs(time).isSame(previousTime, 'day') &&
    message.getStatus() === previous.getStatus() &&
    message.getStatus() !== 'error' &&
    String(message.getPosterId()) === String(previous.getPosterId())
  if (!isSameGroup) return 'group'
  return time - previousTime > LONGEST_PAUSE_IN_CLUSTER ? 'cluster' : undefined
}
