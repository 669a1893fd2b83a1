import { Model } from '@/global/base/item/model'
import { type Id, readList, readText, type Text } from '@/global/request/values'
import { toMediaAddress } from '@/global/device/browser'
import { plural, t } from '@/global/language/language'
import { tryParseJson } from '@/global/request/reply'
import { ensureMarkup } from '@/global/text/markup'
import { countLostPhotos, type Outgoing, type Photo, UNTITLED } from '../client/outgoing'
import type { ChatRow } from '../thread/chat-thread'

export interface ChatFile {
  id?: Id
  /** The address of the picture on the device, until it's uploaded. */
  picture?: string
  name?: Text
  /** "image/png", for instance. */
  type?: string
}

/** The preview of the page or video that a link in the text leads to. */
export interface Preview {
  url: string
  imageUrl?: string
  title?: Text
}

export class VtchatMessage extends Model implements ChatRow {
  override idAttribute = 'iMessageId'
  override sModelType = 'vtchat_message'

  declare place?: number
  declare unsent?: Outgoing
  declare iMessageId?: Id
  declare iReceiverId?: Id
  declare sType?: string
  declare type?: string
  declare sText?: Text
  declare avatar?: string
  /** Files or the preview of a link, as JSON. */
  declare data?: string
  /** The day and the time as texts, which are shown as they are. */
  declare sDate?: Text
  declare sTime?: Text
  /** The message is shown in the history, where the time is written beside each message. */
  declare isOld?: boolean
  /** The message arrived while the history was open. */
  declare isLive?: boolean

  /** Returns "text", "sticker", "file", "link" or "video". A row between messages is a "date" or a "separator". */
  getKind(): string {
    return this.sType || this.type || 'text'
  }
  override getPosterId(): Id {
    return this.iSenderId
  }
  override getPosterImageSrc(): string {
    return toMediaAddress(this.avatar) ?? ''
  }
  /** Returns markup: the text, a note about lost photos, or the data of a file or preview that can't be read. */
  getBody(): string {
    const lost = this.unsent && countLostPhotos(this.unsent)
    if (lost) return plural(lost, 'Photo not sent', '%s photos not sent')
    const text = ensureMarkup(this.sText)
    if (text) return text
    const hasData = /^(?:file|link|video)$/.test(this.getKind())
    const isUnreadable = hasData && !this.getFiles().length && !this.getPreview()
    return isUnreadable ? ensureMarkup(this.data) : ''
  }
  /** Returns the time in the history only. Elsewhere it's empty, or says that the message wasn't delivered. */
  getTime(): string {
    if (this.unsent?.status === 'error') return t('Message was not delivered')
    return this.isOld ? readText(this.sTime) : ''
  }
  getFiles(): ChatFile[] {
    if (this.unsent?.photos) return this.unsent.photos.flatMap(toShownPhoto)
    return this.getKind() === 'file' ? readList(tryParseJson(readText(this.data))).map(toShownFile) : []
  }
  /** Returns the preview of a link, whose addresses the server sends in Base64. */
  getPreview(): Preview | undefined {
    if (!/^(?:link|video)$/.test(this.getKind())) return
    const preview = tryParseJson(readText(this.data)) ?? {}
    const url = readBase64(preview.url)
    return url ? { ...preview, url, imageUrl: toMediaAddress(readBase64(preview.imageUrl)) } : undefined
  }
}

const toShownFile = ({ id, name, type }: ChatFile): ChatFile => ({ id, name: name === UNTITLED ? '' : name, type })

/** Returns nothing for a photo that is lost, because the app was closed before its upload. */
function toShownPhoto({ path, file }: Photo): ChatFile[] {
  if (path) return [{ picture: path, type: 'image' }]
  return file ? [toShownFile(file)] : []
}

function readBase64(text: unknown): string {
  try {
    return new TextDecoder().decode(Uint8Array.from(atob(readText(text)), sign => sign.charCodeAt(0)))
  } catch {
    return ''
  }
}
