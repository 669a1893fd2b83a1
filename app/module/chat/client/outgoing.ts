import type { Id } from '@/global/request/values'

/** Something that the member has written to a partner: a text, a sticker or photos. */
export interface Outgoing {
  key: number
  partner: Id
  /** The partner's. */
  name?: string
  text?: string
  /** With the address of its picture, and the name of that file. */
  sticker?: { id: Id; image: string; name: string }
  /** Photos as they lie on the device. Empty for those that were lost with the last run of the app. */
  pictures?: string[]
  /** What the server calls the first of them: those that it has. */
  files?: { id: Id; name?: string; type?: string }[]
  /** The newest message of the conversation when this has left: what is older can't be it. */
  after?: number
  /** When that was, by the device's clock. Since then it may have arrived, unless the server has refused it. */
  time?: number
  /** Newer ones that are something else, whatever they say. */
  others?: number[]
  /** The member knows that it wasn't delivered. */
  isTold?: boolean
  /** What leaves now arrives after it. */
  isAhead?: boolean
  status: 'sending' | 'error'
}

/** Photos that nobody can find any more, not even the app. */
export const countLost = ({ pictures, files }: Outgoing): number =>
  pictures?.slice(files!.length).filter(picture => !picture).length ?? 0
