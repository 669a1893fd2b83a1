import { Model } from '@/global/base/item/model'
import { readText, type Text } from '@/global/request/values'
import { resolveAddress, toMediaAddress } from '@/global/device/browser'
import { plainText } from '@/global/text/markup'

/** A document that the leaders of a team have put on its road map: a picture, a film, a sound, or an embedded page. */
export class TeamDocument extends Model {
  override idAttribute = 'id'
  override sModelType = 'roadmap'

  declare title?: Text
  declare sEmbed?: Text
  declare sType?: string
  declare file?: string
  /** The file extension. The site misspells this field. */
  declare sExtention?: string

  override getTitle(): string {
    return readText(this.title)
  }

  /** Whether the document is from the section "Hype Videos". */
  isHypeVideo(): boolean {
    return this.sType === 'hype'
  }
  getKind(): 'picture' | 'film' | 'sound' | 'frame' {
    if (!readText(this.sEmbed)) return 'picture'
    if (this.sExtention === 'mp4') return 'film'
    return this.sExtention === 'mp3' ? 'sound' : 'frame'
  }

  /** Empty unless the address begins with "http". An address such as `data:…` is never loaded. */
  findFileAddress(): string {
    const address = toMediaAddress(this.file) ?? ''
    return address.startsWith('http') ? address : ''
  }

  /** The title with the file extension, without characters that some phones don't allow in file names. */
  getFileName(): string {
    const path = resolveAddress(this.file)?.pathname ?? ''
    const [extension = ''] = /\.\w{1,8}$/.exec(path) ?? []
    const title = plainText(this.getTitle())
      .replace(/[\p{C}\\/:*?"<>|%#]+/gu, ' ')
      .replace(/\s+/g, ' ')
      .replace(/^[\s.]+|[\s.]+$/g, '')
    // Spread into characters, so that no emoji is cut in half.
    const name = [...title].slice(0, 60).join('').trim() || 'document'
    const hasExtension = name.toLowerCase().endsWith(extension.toLowerCase())
    return hasExtension ? name : name + extension
  }
}
