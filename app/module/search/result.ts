import { Model } from '@/global/base/item/model'
import { type Id, readText, type Text } from '@/global/request/values'
import { toSafeAddress } from '@/global/device/browser'
import { toAddress } from '@/global/navigation/address'

/** A search result: a member, a goal … or a page of another website. */
export class Result extends Model {
  declare type?: string
  declare url?: string
  declare img?: string
  declare title?: Text
  declare description?: Text

  /** Pages of other websites have no id of their own, so their address is used. */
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
    return this.getType() === 'core_link' ? (toSafeAddress(this.url) ?? '') : toAddress(this.getType(), this.getId())
  }
}
