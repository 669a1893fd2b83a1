import { BaseController } from '@/global/base/base-controller'
import { discardOpenInputs, keepEntered } from '@/global/visit/entered'
import { AudienceGone } from '@/global/visit/restore-entered'
import { Loader } from '@/global/base/load/loader'
import { isSameId, isSet } from '@/global/request/values'
import { $modal } from '@/global/dialog/modal'
import { openModal } from '@/global/dialog/overlay'
import { type English, t } from '@/global/language/language'
import type { Reply } from '@/global/request/reply'
import { $globalData } from '@/global/session/global-data'
import { $viewer } from '@/global/session/viewer'
import type { Attachments } from '@/module/attachment/attachments'
import { Location } from '@/module/location/location'
import { User } from '@/module/user/user'
import { NEW_POST } from '../post/post'
import { type Audience, readKnownAudiences, getAudienceFields } from './audience'
import type { Emoticon } from './read-post'
import { toTextWithTokens, toMentionText, type MentionText } from './mention-text'

/** The form for a post, which also sends it. `AddPost` and `CommunityPost` write a new one, `EditPost` changes one. */
export class Composer extends BaseController {
  readonly title: English = 'Update Status'
  readonly button: English = 'Post'
  /** Holds the attachment of a new post. Undefined when an existing post is edited, which keeps its own. */
  readonly attachments?: Attachments
  /**
   * The site has the advanced feed, with mentions, tagged friends and audiences. In the basic feed, a post has none of
   * these, and a place is its attachment.
   */
  isAdvFeed = false
  aEmoticons: Emoticon[] = []

  statusText: MentionText = toMentionText()
  tagFriendsList: User[] = []
  /** Who can see the post. If the list is empty, everybody can. */
  privacyList: Audience[] = []
  location?: Location

  /** `Loaded` shows the form once this is true. */
  isReady = false
  /** The post is saved, and the form about to close. Further taps on "Post" are ignored. */
  private isLeaving = false
  protected loader?: Loader<any>
  protected readonly entered = keepEntered({
    name: 'post',
    // What will be sent tells whether the member has changed something.
    read: () => [this.getPostFields(), this.attachments],
    // This is stored, and later fills the form again.
    store: this.collectEntered,
    write: this.restoreEntered,
    isReady: () => this.isReady,
    isOnItsWay: () => this.isProcessing,
    // Without attachments, the form edits an existing post.
    isEdit: () => !this.attachments,
  })
  /** On whose wall the post is. The type "activity" is the news feed: the member's own wall. */
  protected readonly subject: { sSubjectType: string; iSubjectId: string }

  /** If `itemId` is empty or 0, the wall is the member's own. */
  constructor(sSubjectType: string, itemId = '') {
    super()
    this.subject = { sSubjectType, iSubjectId: isSet(itemId) ? itemId : $viewer.get('iUserId') }
  }

  get error(): unknown {
    return this.loader?.error
  }
  async load(): Promise<void> {
    await this.loader?.load()
  }

  protected collectEntered(): Record<string, unknown> {
    const { statusText, tagFriendsList: friends, privacyList: audiences, location, attachments } = this
    return { statusText, friends, audiences, location, attachments }
  }
  /** Fills the form with what `collectEntered` has returned. All of it was stored as JSON, so the records are created anew. */
  protected restoreEntered({ statusText, friends, audiences, location, attachments: storedAttachment }: any): void {
    const tagFriendsList = friends.map((friend: object) => User.from(friend))
    const privacyList = readKnownAudiences(audiences)
    // Without one of its audiences, more people might see the post. So it isn't restored, and an alert shows its text.
    if (privacyList.length !== audiences.length) throw new AudienceGone(statusText.text)
    if (storedAttachment?.place) storedAttachment.place = Location.from(storedAttachment.place)
    this.attachments?.restoreStored(storedAttachment)
    Object.assign(this, { statusText, tagFriendsList, privacyList, location: location && Location.from(location) })
  }

  isOnOwnWall(): boolean {
    const { sSubjectType, iSubjectId } = this.subject
    return ['activity', 'user'].includes(sSubjectType) && isSameId(iSubjectId, $viewer.get('iUserId'))
  }
  /** The form has a button for the audience. */
  get canChooseAudience(): boolean {
    return false
  }
  /** True until the site has said whether the member can choose an audience. */
  get isAudienceLoading(): boolean {
    return !!this.loader?.isLoading && this.isOnOwnWall()
  }

  onWrite(text: MentionText): void {
    this.statusText = text
  }
  async chooseAudience(): Promise<void> {
    const { sSubjectType, iSubjectId: iItemId } = this.subject
    const wall = { sItemType: sSubjectType === 'activity' ? 'user' : sSubjectType, iItemId }
    const chosen = await openModal(() => import('./audience-picker.vue'), { chosen: this.privacyList, wall })
    if (chosen) this.privacyList = chosen
  }
  async tagFriends(): Promise<void> {
    const chosen = await openModal(() => import('./tag-friends.vue'), { chosen: this.tagFriendsList })
    if (chosen) this.tagFriendsList = chosen
  }

  /** Lets the member choose or remove a place. Only `AddPost` can do that. */
  onAddLocation?(): Promise<void>

  /** Returns the text as it's sent. Mentions are marked in it if the site supports them. */
  protected getText(): string {
    return this.isAdvFeed ? toTextWithTokens(this.statusText) : this.statusText.text
  }

  /** Returns the request's fields for all that the form shows, except for the attachment. */
  protected getPostFields() {
    const text = this.getText()
    const { lat, lng } = this.location?.getCoords() ?? {}
    return {
      sContent: text,
      body_html: text,
      friendValues: this.tagFriendsList.map(friend => friend.getId()),
      ...getAudienceFields(this.privacyList),
      ...(this.location && { checkinValue: this.location.getTitle(), checkin_lat: lat, checkin_long: lng }),
    }
  }

  /** Shows a message if there is no text. In that case, it returns false. */
  protected isValidData(): boolean {
    const hasText = !!this.getText()
    if (!hasText) void $modal.alert(t('Please enter your message'))
    return hasText
  }

  async onSave(): Promise<void> {
    if (this.isProcessing || this.isLeaving || !this.isValidData()) return
    const reply = await this.save()
    if (reply) this.closeForm(reply)
  }

  /** Sends the post. Returns undefined on failure, after the member has read the reason. */
  protected save(): Promise<Reply | undefined> {
    return this.send('feed/post', this.preparePostData, {
      request: this.sendPost,
      onSuccess: this.markPosted,
      toast: this.getSavedMessage,
    })
  }

  /** Returns the data for the request. If an attachment is still being added, waits for it first. */
  protected async preparePostData(): Promise<object> {
    await this.attachments?.ensureAttachmentReady()
    return { ...this.subject, ...this.getPostFields() }
  }
  /** Sends a new post, which always has `attachments`. `EditPost` sends its changes in `save`. */
  protected sendPost(post: object): Promise<Reply> {
    const sendWithAttachment = this.attachments!.createSender('feed/post', 'aAttachment')
    return sendWithAttachment(post)
  }

  /** Whether the post has a video from the device. The site has to process that before it shows the post in the feed. */
  protected get hasVideo(): boolean {
    return this.attachments?.attachmentItem?.sType === 'video_upload'
  }
  /** Called once the site has saved the post, even if this screen is closed by then. */
  protected markPosted(): void {
    this.entered.markSaved()
    // When the member comes back to the feed, it scrolls up to the new post.
    if (!this.hasVideo) $globalData.set(NEW_POST, true)
  }
  /** Returns the message that is shown once the post is saved. */
  protected getSavedMessage({ message = '' }: Reply): string {
    return message
  }

  /** Leaves the form after the post was saved. */
  protected closeForm(_reply: Reply): void {
    this.isLeaving = true
    // If a link has led away while the member was ticking friends to tag, these ticks are still kept. Going back would ask
    // whether to discard them, as if the post wasn't saved.
    if (!this.closed) discardOpenInputs()
    this.goBack()
  }
}
