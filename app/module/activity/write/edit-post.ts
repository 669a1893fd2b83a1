import { readList, readText } from '@/global/base/item/values'
import type { Reply } from '@/global/request/reply'
import { plainText } from '@/global/text/markup'
import { Location } from '@/module/location/location'
import { User } from '@/module/user/user'
import { readAudiences } from './audience'
import { Composer } from './composer'
import { type Emoticon, readPost } from './read-post'

/** Changes the text of a post, who is tagged in it and who sees it. All else goes back to the site as it came. */
export class EditPost extends Composer {
  override readonly title = 'Edit Feed'
  override readonly button = 'Save'
  private loaded: Reply = {}

  constructor(
    private readonly id: string,
    private readonly itemType = '',
    itemId?: string,
  ) {
    super(itemType || 'user', itemId)
    this.isAdvFeed = true
    void this.load()
  }

  override get canChooseAudience(): boolean {
    return this.subject.sSubjectType !== 'user' || this.isOnOwnWall()
  }

  override async load(): Promise<void> {
    this.isLost = false
    const options = { method: 'get', toast: false } as const
    const failText = 'Can not load emoticons from server'
    const emoticons = await this.send('feed/emoticons', {}, { ...options, failText })
    const post = await this.send(
      'feed/view',
      { iActionId: this.id, sItemType: this.itemType || undefined },
      { ...options, needs: 'iActionId', cache: false, lost: () => (this.isLost = true) },
    )
    if (!post) return this.isLost ? undefined : this.goBack()
    // Without the texts of the emoticons, saving would delete them from the post.
    if (!emoticons && /<img/i.test(readText(post.sContent))) this.isLost = true
    else this.begin(post, readList<Emoticon>(emoticons))
  }

  private begin(post: Reply, emoticons: Emoticon[]): void {
    this.loaded = post
    this.aEmoticons = emoticons
    this.statusText = readPost(readText(post.sContent), emoticons)
    this.tagFriendsList = readList(post.aTagFriends).map(friend => User.from(friend))
    this.privacyList = readAudiences(post.aCanView)
    const { title, lat, lon: lng } = post.aMap || {}
    if (title) this.location = Location.from({ name: plainText(title), geometry: { location: { lat, lng } } })
    this.entered.markSaved()
    this.isReady = true
  }

  protected override save(): Promise<Reply | undefined> {
    const data = { ...this.subject, ...this.loaded, ...this.getStatus() }
    return this.send('feed/edit_post', data, { busy: false, whenDone: this.whenSaved })
  }
}
