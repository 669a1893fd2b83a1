import { Model } from '@/global/base/item/model'
import { type Id, readText, type Text } from '@/global/request/values'
import { toOutsideAddress } from '@/global/device/browser'
import { toAddress } from '@/global/navigation/address'

/** Whatever the site has found: a member, a goal … or a page outside. */
export class Result extends Model {
  declare type?: string
  declare url?: string
  declare img?: string
  declare title?: Text
  declare description?: Text

  /** Outside pages have no id that tells them apart. */
  override getId(): Id {
    return this.getType() === 'core_link' ? this.url : this.id
  }
  override getType(): string {
    return readText(this.type)
  }
  override getTitle(): string {
    return readText(this.title)
  }
  override getDescription(): string {
    return readText(this.description)
  }
  override getImageSrc(): string {
    return this.img || ''
  }
  override getUrl(): string {
    return this.getType() === 'core_link' ? (toOutsideAddress(this.url) ?? '') : toAddress(this.getType(), this.getId())
  }
}
