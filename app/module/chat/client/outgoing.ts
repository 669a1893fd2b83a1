import type { Id } from '@/global/request/values'

/** The file name of all uploaded photos: the server requires one, and the phone has none. It's never shown. */
export const UNTITLED = '[Untitled].jpg'

export interface Photo {
  /** Where the photo is on the device. Null if the app was restarted since, and the photo is gone. */
  path?: string | null
  /** The photo on the server, once it's uploaded. */
  file?: { id: Id; name?: string; type?: string }
}

type DeliveryState =
  /** Not sent yet: it waits for earlier messages, for an upload or for a connection. */
  | 'waiting'
  /** Sent, but not confirmed by the server. If the response was lost, the app is looking for the message. */
  | 'sent'
  /** The server has it. The message is no longer in the outbox. */
  | 'delivered'
  /** The response was lost, and the app hasn't found the message. The server may have it all the same. */
  | 'lost'
  /** The server doesn't have it, for example because it has refused the message. */
  | 'failed'

/** A text, a sticker or photos that the member has sent to a partner. It's kept until the server certainly has them. */
export class Outgoing {
  declare partner: Id
  /** The partner's name. */
  declare name?: string
  declare text?: string
  /** `image` is the address of its picture, `name` the name of that file. */
  declare sticker?: { id: Id; image: string; name: string }
  declare photos?: Photo[]

  state: DeliveryState = 'waiting'
  /** Identifies the message in the outbox. */
  key = 0
  /** When the member sent it, or tried again. */
  time = Date.now()
  /**
   * The id of the last message before this one, as far as known when it was sent. The server's copy has a higher id, so the app
   * looks for it after this one.
   */
  after = 0
  /** The member has read that the message wasn't delivered, in a toast or in the open conversation. */
  isTold = false

  constructor(fields: Written & Partial<Omit<Outgoing, 'status' | 'mayHaveArrived'>>) {
    Object.assign(this, fields)
  }

  /** What the member sees. */
  get status(): 'sending' | 'error' {
    return ['lost', 'failed'].includes(this.state) ? 'error' : 'sending'
  }
  /** The server may have the message, but hasn't confirmed it. */
  get mayHaveArrived(): boolean {
    return ['sent', 'lost'].includes(this.state)
  }
}

/** What the member has written, and to whom. */
export type Written = Pick<Outgoing, 'partner' | 'name' | 'text' | 'sticker' | 'photos'>

/** Counts the photos that weren't uploaded before the app was closed, and whose files are gone. */
export const countLostPhotos = ({ photos = [] }: Outgoing): number =>
  photos.filter(({ path, file }) => !path && !file).length
