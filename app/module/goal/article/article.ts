import { $site } from '@/settings/site'
import type { Count, Flag, Id, Text } from '@/global/base/item/values'
import { isSet } from '@/global/base/item/values'
import { ChannelPost } from '../model/channel-post'
import { toArticle } from '../channel/address'

/** An article that an other one leads to. */
export interface Teaser {
  iId?: Id
  sTitle?: Text
  sPhotoUrl?: string
  active?: Flag
}

export class Article extends ChannelPost {
  declare channel_id?: Id
  /** The same in the list of what is saved. */
  declare channelId?: Id
  declare channel_title?: Text
  declare owner_id?: Id
  declare owner_title?: Text
  declare owner_photo?: string
  /** What the author is: "Running coach in Oslo". */
  declare owner_info?: Text
  declare share_count?: Count
  declare view_count?: Count
  /** Markup. */
  declare body?: Text
  /** A player in the text stands for the cover. */
  declare iVideo?: Flag
  declare bCanSave?: Flag
  /** What else there is to read. */
  declare lastChannel?: Teaser[] | null

  override canSave(): boolean {
    return isSet(this.bCanSave)
  }
  override getUrl(): string {
    return toArticle(this.getId())
  }
  override getSocialShareUrl(): string {
    return this.sHref || $site.getSiteUrl(`post/${this.getId()}`)
  }
}
