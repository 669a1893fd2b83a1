import { ItemController } from '@/global/base/ItemController'
import { Model } from '@/global/base/Model'
import { readText } from '@/global/base/values'

/** A member who wants to be a friend. */
export class Request extends Model {
  override idAttribute = 'iResourceId'
  override sModelType = 'user'

  override getTitle(): string {
    return readText(this.sFullName)
  }
  override getImageSrc(): string {
    return this.UserProfileImg_Url || ''
  }
}

/** The answer shows at once; one that the site refuses gives the choice back. */
export class RequestItemCtrl extends ItemController<Request> {
  isProcessingConfirm = false
  isConfirmed = false
  isProcessingDeny = false
  isDenied = false

  get answer(): string {
    if (this.isProcessingConfirm || this.isConfirmed) return 'Confirmed'
    return this.isProcessingDeny || this.isDenied ? 'Denied' : ''
  }

  async onConfirm(): Promise<void> {
    const data = { iUserId: this.item.getId() }
    if (await this.send('friend/confirm', data, { busy: 'isProcessingConfirm' })) this.isConfirmed = true
  }

  async onDeny(): Promise<void> {
    const data = { iUserId: this.item.getId() }
    if (await this.send('friend/deny', data, { busy: 'isProcessingDeny' })) this.isDenied = true
  }
}
