import type { Id } from '@/global/request/values'

/** The file name of all uploaded photos: the server requires one, and the phone has none. It's never shown. */
export const UNTITLED = '[Untitled].jpg'

export interface Photo {
  /** Where the photo is on the device. */
  path?: string
  /** The photo on the server, once it's uploaded. */
  file?: { id: Id; name?: string; type?: string }
}

/** A text, a sticker or photos that the member has sent to a partner. It's kept until the server certainly has them. */
export interface Outgoing {
  key: number
  /** When the member sent it, or tried again. */
  time: number
  partner: Id
  /** The partner's name. */
  name?: string
  text?: string
  /** `image` is the address of its picture, `name` the name of that file. */
  sticker?: { id: Id; image: string; name: string }
  photos?: Photo[]
  /**
   * Only messages with a higher id than this can be the server's copy of this message. Set when the message is sent.
   * Undefined if it was never sent, or if the server has refused it.
   */
  after?: number
  /** The member has read that the message wasn't delivered, in a toast or in the open conversation. */
  isTold?: boolean
  status: 'sending' | 'error'
}

/** Whether the message was sent once. Then the server may have it, even if no response has come. */
export const wasSent = (message: Outgoing): message is Outgoing & { after: number } => message.after !== undefined

/** Counts the photos that weren't uploaded before the app was closed. Their files can't be found any more. */
export const countLostPhotos = ({ photos = [] }: Outgoing): number =>
  photos.filter(({ path, file }) => !path && !file).length
