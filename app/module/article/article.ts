import { $site } from '@/settings/site'
import type { Count, Flag, Id, Text } from '@/global/request/values'
import { isSet } from '@/global/request/values'
import { ChannelPost } from './posts/channel-post'
import { toArticleAddress } from './address'

/** A link to another article or chapter, shown below the text. */
export interface Teaser {
  iId?: Id
  sTitle?: Text
  sPhotoUrl?: string
  /** False for a locked chapter, which can't be opened yet. An article opens in any case. */
  active?: Flag
}

/**
 * An article, as a row of a list or on its own screen. The site also calls articles insights. Their topics are also called
 * categories, and by the site channels.
 */
export class Article extends ChannelPost {
  declare channel_id?: Id
  /** Another name for `channel_id`, which the list of saved articles uses. */
  declare channelId?: Id
  declare channel_title?: Text
  declare owner_id?: Id
  declare owner_title?: Text
  declare owner_photo?: string
  /** What the author does, for example "Running coach in Oslo". */
  declare owner_info?: Text
  declare share_count?: Count
  declare view_count?: Count
  /** Markup. */
  declare body?: Text
  /** The text begins with a video, so no cover is shown. */
  declare iVideo?: Flag
  declare bCanSave?: Flag
  /** Other articles to read next. */
  declare lastChannel?: Teaser[] | null

  override getPosterId(): Id {
    return this.owner_id
  }
  override canSave(): boolean {
    return isSet(this.bCanSave)
  }
  override getUrl(): string {
    return toArticleAddress(this.getId())
  }
  override getSocialShareUrl(): string {
    return this.sHref || $site.getSiteUrl(`post/${this.getId()}`)
  }
}
