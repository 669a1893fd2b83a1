import { Model } from '@/global/base/item/model'
import { type Count, type Flag, type Id, readInteger } from '@/global/request/values'
import { toAddress } from '@/global/navigation/address'

export class Album extends Model {
  override idAttribute = 'iAlbumId'
  override sModelType = 'album'
  override bCanShare: Flag = false

  declare iAlbumId?: Id
  declare iTotalPhoto?: Count
  declare sFullPhotoUrl?: string

  override getUrl(): string {
    return toAddress('album', this.getId(), this.getType())
  }
  getTotalPhoto(): number {
    return readInteger(this.iTotalPhoto)
  }
}
