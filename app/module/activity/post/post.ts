import { Model, type Person } from '@/global/base/item/model'
import { type Count, type Flag, isSet, readInteger, readList, readText, type Text } from '@/global/request/values'
import { toAddress } from '@/global/navigation/address'

/** A key of `$globalData`. True once the member has written a post, until they leave the feed that has scrolled up to it. */
export const NEW_POST = 'hasNewFeed'

/** A key of `$globalData`. True after a tap on "Write", so that an unfinished post opens as the member has left it. */
export const OPENS_AS_LEFT = 'opensPostAsLeft'

export type Fields = Record<string, any>

/**
 * The fields with the things that a post names: the `item` it's about, such as a photo, the item's `parent`, such as an
 * album, and its `owner`. `object` is the wall that the post was written on, for example a member's or a group's.
 */
const thingFields = { item: 'oItem', object: 'oObject', parent: 'oParent', owner: 'oOwner' } as const
export type Thing = keyof typeof thingFields

/** A name in a headline, which links to `url` if there is one. `title` is as the site sends it, perhaps with markup. */
export interface Link {
  title: unknown
  url?: string
}

/** One entry of the activity feed, in lists and on its own screen. */
export class Post extends Model {
  override idAttribute = 'iActionId'
  override sModelType = 'activity_action'

  declare sActionType?: string
  /** For a post about a comment on a photo: the photo's type, with which the app builds the photo's address. */
  declare sType?: Text
  declare sContent?: Text
  /** More fields, which depend on the type of the post. */
  declare sParams?: Fields | null
  declare aAttachments?: Fields[] | false | null
  declare oItem?: Person | null
  declare oObject?: Person | null
  declare oParent?: Person | null
  declare oOwner?: Person | null
  /** The latest comments. */
  declare aComments?: object[] | false | null
  declare aTagFriends?: Person[] | false | null
  declare aMap?: { title?: Text } | false | null
  /** For a post about an event: how far its time zone is ahead of UTC. */
  declare sUserTimezone?: Count
  /** Identifies the version of the post that is shown. */
  declare etag?: string | number

  declare bCanSave?: Flag
  declare bIsSaved?: Flag
  declare bCanHide?: Flag
  declare bCanHideAll?: Flag
  declare bCanEnableComment?: Flag
  declare bEnabledComment?: Flag
  declare bCanEnableNotification?: Flag
  declare bEnabledNotification?: Flag
  declare bCanEnableLock?: Flag
  declare bEnabledLock?: Flag
  /** The site has the advanced feed, which can show all posts with a hashtag. */
  declare isAdvFeed?: Flag

  /** Stored in the post, so that its comments are still open when the member comes back to the list. */
  declare areCommentsOpen?: boolean

  override canSave(): boolean {
    return isSet(this.bCanSave)
  }
  override isSaved(): boolean {
    return isSet(this.bIsSaved)
  }

  getActionType(): string {
    return readText(this.sActionType)
  }
  getParam(): Fields {
    return this.sParams ?? {}
  }

  /** Returns markup. For a post about a comment, that's the comment's text. */
  getContent(): string {
    const type = this.getActionType()
    // The headline and the photo say everything.
    if (type === 'profile_photo_update') return ''
    return readText(type.startsWith('comment_') ? this.getParam().body : this.sContent)
  }

  getAttachments(): Fields[] {
    return readList(this.aAttachments)
  }
  /** How many things were added, such as photos. The site may have sent only some of them as attachments. */
  getCount(): number {
    return readInteger(this.getParam().count) || this.getAttachments().length
  }

  getThing(name: Thing): Person {
    return this[thingFields[name]] ?? {}
  }
  getLink(name: Thing): Link {
    const { title, type, id } = this.getThing(name)
    return { title, url: type && id ? toAddress(type, id) : undefined }
  }
  getPosterLink(): Link {
    return { title: this.getPosterTitle(), url: this.getPosterUrl() }
  }

  getTaggedFriends(): Person[] {
    return readList(this.aTagFriends)
  }
  getPlace(): string {
    return readText((this.aMap || {}).title)
  }
}
