import { Model } from '@/global/base/item/model'
import { type Id, isSameId, readList, readText, type Text } from '@/global/base/item/values'
import { readPicture } from '@/global/device/browser'
import { parse } from '@/global/request/reply'
import { readTyped } from '@/global/text/markup'
import type { Message } from '@/global/ui/thread/message'

export interface ChatFile {
  id: Id
  name?: Text
  /** "image/png", for instance. */
  type?: string
}

/** What a link in the text leads to. */
export interface Preview {
  url: string
  imageUrl?: string
  title?: Text
}

export class VtchatMessage extends Model implements Message {
  override idAttribute = 'iMessageId'
  override sModelType = 'vtchat_message'

  declare place?: number
  declare iMessageId?: Id
  declare iReceiverId?: Id
  declare sType?: string
  declare type?: string
  declare sText?: Text
  declare avatar?: string
  /** JSON: files, or the preview of a link. */
  declare data?: string
  /** Day and time as the site writes them. */
  declare sDate?: Text
  declare sTime?: Text
  /** It's part of the history, where messages say when they were written. */
  declare isOld?: boolean
  /** It came while the history was open. */
  declare isLive?: boolean

  getKind(): string {
    return this.sType || this.type || 'text'
  }
  override getPosterId(): Id {
    return this.iSenderId
  }
  override getPosterImageSrc(): string {
    return readPicture(this.avatar) ?? ''
  }
  /** Files and previews that can't be read show as text. */
  getBody(): string {
    const isUnreadable = /^(?:file|link|video)$/.test(this.getKind()) && !this.getFiles().length && !this.getPreview()
    return readTyped(this.sText) || (isUnreadable ? readTyped(this.data) : '')
  }
  getTime(): string {
    return this.isOld ? readText(this.sTime) : ''
  }
  getFiles(): ChatFile[] {
    return this.getKind() === 'file' ? readList<ChatFile>(parse(readText(this.data))) : []
  }
  getPreview(): Preview | undefined {
    if (!/^(?:link|video)$/.test(this.getKind())) return
    const preview = parse(readText(this.data)) ?? {}
    const url = readBase64(preview.url)
    return url ? { ...preview, url, imageUrl: readPicture(readBase64(preview.imageUrl)) } : undefined
  }
}

function readBase64(text: unknown): string {
  try {
    return new TextDecoder().decode(Uint8Array.from(atob(readText(text)), sign => sign.charCodeAt(0)))
  } catch {
    return ''
  }
}

/** The messages of a reply, in their order. */
export const readMessages = (reply: any) => readList(reply.aMoreMessages || reply.aMessages)

/** Whether a message was sent to this partner or by them. */
export const isWith = (partner: string, { iSenderId, iReceiverId }: Record<string, any>): boolean =>
  isSameId(iSenderId, partner) || isSameId(iReceiverId, partner)
