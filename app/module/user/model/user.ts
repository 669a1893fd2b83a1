import { Model } from '@/global/base/Model'

/** A member in whatever shape the site sends one: every place that shows a person reads them through this. */
export class User extends Model {
  override idAttribute = 'iUserId'
  override sModelType = 'user'

  declare isFriend?: unknown
  /** The signed-in member has asked this one. */
  declare isSentRequest?: unknown
  /** This member has asked the signed-in one. */
  declare isSentRequestBy?: unknown
  declare isBlocked?: unknown
  declare bIsFollowing?: unknown

  override getTitle(): string {
    return this.sTitle || this.sUserName || this.sFullName || this.title || ''
  }
  override getImageSrc(): string {
    return (
      this.img ||
      this.sPhotoUrl ||
      this.sUserImage ||
      this.sBigUserImage ||
      this.sUserImageUrl ||
      this.sBigUserImageUrl ||
      this.imgIcon ||
      ''
    )
  }
}

/** The short rows of the site's member lists. Their own `id` tells whose they are. */
export class Member extends User {
  override getPosterId() {
    return this.id || this.getId()
  }
}
