import { Model } from '@/global/base/item/model'
import { type Flag, firstText, type Id, readText, type Text } from '@/global/request/values'
import { toMediaAddress } from '@/global/device/browser'

export class Video extends Model {
  override idAttribute = 'iVideoId'
  override sModelType = 'video'
  override bShowRate = true

  declare iVideoId?: Id
  declare sFullPhotoUrl?: string
  declare sCategory?: Text
  /** The site is still processing the uploaded file. */
  declare bInProcess?: Flag
  declare sVideoUrl?: string
  /** The id of the video on another site, or the address of a file. */
  declare sCode?: Text
  /** The player of another site, as markup. */
  declare sEmbed?: Text

  override getImageSrc(): string {
    return firstText(this.sFullPhotoUrl, this.sPhotoUrl)
  }

  /** The address of the video's file, if it can be played without another site's player. */
  getFileUrl(): string | undefined {
    const code = readText(this.sCode)
    const fileAddress = /\.mp4$/i.test(code) ? code : ''
    return toMediaAddress(this.sVideoUrl || fileAddress)
  }
}
