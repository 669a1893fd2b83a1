import { Model } from '@/global/base/item/model'
import { type Count, type Flag, firstText, type Text } from '@/global/request/values'

/** A member. The site's replies differ in the fields for name and picture, and this class reads all of them. */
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
  /** The signed-in member has sent this one a friend request. */
  declare isSentRequest?: Flag
  /** This member has sent the signed-in one a friend request. */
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

/** A member from a list in which the site sends their id as `id` instead of `iUserId`. Without this, `isOwner` wouldn't find it. */
export class Member extends User {
  override getPosterId() {
    return this.id || this.getId()
  }
}

/** A category of articles, which the site lists like a member. */
export class Channel extends Member {
  override sModelType = 'channel'
}
