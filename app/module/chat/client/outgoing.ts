import type { Id } from '@/global/request/values'

/** The server wants a name for each photo, and the phone tells none. Nobody needs to read it. */
export const UNTITLED = '[Untitled].jpg'

/** A photo lies on the device until the server has it. */
interface Photo {
  path?: string
  file?: { id: Id; name?: string; type?: string }
}

/** Something that the member has written to a partner: a text, a sticker or photos. */
export interface Outgoing {
  key: number
  /** When the member sent it, or tried again. */
  time: number
  partner: Id
  /** The partner's. */
  name?: string
  text?: string
  /** With the address of its picture, and the name of that file. */
  sticker?: { id: Id; image: string; name: string }
  photos?: Photo[]
  /**
   * Set when it leaves: the newest message of the conversation that is known not to be this one. Without it, it has never
   * left the device, or the server has refused it.
   */
  after?: number
  /** The member knows that it wasn't delivered. */
  isTold?: boolean
  status: 'sending' | 'error'
}

/** Photos that nobody can find any more since the app has ended. */
export const countLost = ({ photos = [] }: Outgoing): number => photos.filter(({ path, file }) => !path && !file).length
