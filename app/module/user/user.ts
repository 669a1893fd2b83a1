import { Model } from '@/global/base/item/model'
import { type Count, type Flag, firstText, type Text } from '@/global/request/values'

/** A member in whatever shape the site sends one: every place that shows a person reads them through this. */
export class User extends Model {
  override idAttribute = 'iUserId'
  override sModelType = 'user'

  declare title?: Text
  declare img?: string
  declare imgIcon?: string
  declare sBigUserImage?: string
  declare sBigUserImageUrl?: string
  declare iMutualFriends?: Count
  declare iFollowers?: Count
  declare isFriend?: Flag
  /** The signed-in member has asked this one. */
  declare isSentRequest?: Flag
  /** This member has asked the signed-in one. */
  declare isSentRequestBy?: Flag
  declare isBlocked?: Flag
  declare bIsFollowing?: Flag

  override getTitle(): string {
    return firstText(this.sTitle, this.sUserName, this.sFullName, this.title)
  }
  override getImageSrc(): string {
    return firstText(
      this.img,
      this.sPhotoUrl,
      this.sUserImage,
      this.sBigUserImage,
      this.sUserImageUrl,
      this.sBigUserImageUrl,
      this.imgIcon,
    )
  }
}

/** The short rows of the site's member lists. Their own `id` tells whose they are. */
export class Member extends User {
  override getPosterId() {
    return this.id || this.getId()
  }
}

/** A category of articles, which the site lists like a member. */
export class Channel extends Member {
  override sModelType = 'channel'
}
