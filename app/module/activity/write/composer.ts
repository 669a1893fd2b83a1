import { BaseController } from '@/global/base/base-controller'
import { keepEntered } from '@/global/visit/entered'
import { AudienceGone } from '@/global/visit/restore-entered'
import { Loader } from '@/global/base/load/loader'
import { isSameId, isSet } from '@/global/request/values'
import { $modal } from '@/global/dialog/modal'
import { openModal } from '@/global/dialog/overlay'
import { type English, t } from '@/global/language/language'
import type { Reply } from '@/global/request/reply'
import { getDataVersion } from '@/global/request/changes'
import { $globalData } from '@/global/session/global-data'
import { $viewer } from '@/global/session/viewer'
import type { Attachments } from '@/module/attachment/attachments'
import { Location } from '@/module/location/location'
import { User } from '@/module/user/user'
import { NEW_POST } from '../post/post'
import { type Audience, readAudiences, toLists } from './audience'
import type { Emoticon } from './read-post'
import { toTokens, toWritten, type Written } from './written'

/**
 * A post that is being written, and what sends it. Whatever goes out is made anew from what the form shows, so a failed
 * try leaves nothing behind in the next one.
 */
export class Composer extends BaseController {
  readonly title: English = 'Update Status'
  readonly button: English = 'Post'
  /** Takes a link, a photo, a video or a place. */
  readonly attachments?: Attachments
  /** The site knows mentions, tagged friends and audiences here. */
  isAdvFeed = false
  aEmoticons: Emoticon[] = []

  statusText: Written = toWritten()
  tagFriendsList: User[] = []
  privacyList: Audience[] = []
  location?: Location

  /** Whether the form can be drawn, for `Loaded`. */
  isReady = false
  private isLeaving = false
  protected loader?: Loader<any>
  protected readonly entered = keepEntered({
    name: 'post',
    read: () => [this.getPostFields(), this.attachments],
    store: this.readEntered,
    write: this.putBack,
    isReady: () => this.isReady,
    isOnItsWay: () => this.isProcessing,
    // Nothing is attached to a post that is there already.
    isChange: () => !this.attachments,
  })
  /** On whose wall it stands; "activity" is the news feed. */
  protected readonly subject: { sSubjectType: string; iSubjectId: string }

  /** An id of 0 means none, like an empty one. */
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

  protected readEntered(): Record<string, unknown> {
    const { statusText, tagFriendsList: friends, privacyList: audiences, location, attachments } = this
    return { statusText, friends, audiences, location, attachments }
  }
  protected putBack({ statusText, friends, audiences, location, attachments }: any): void {
    const people = friends.map((friend: object) => User.from(friend))
    const chosen = readAudiences(audiences)
    // Without one of them others might see the post.
    if (chosen.length !== audiences.length) throw new AudienceGone(statusText.text)
    const place = attachments?.place && Location.from(attachments.place)
    this.attachments?.putBack(attachments && { ...attachments, ...(place && { place }) })
    this.location = location && Location.from(location)
    Object.assign(this, { statusText, tagFriendsList: people, privacyList: chosen })
  }

  protected isOnOwnWall(): boolean {
    const { sSubjectType, iSubjectId } = this.subject
    return ['activity', 'user'].includes(sSubjectType) && isSameId(iSubjectId, $viewer.get('iUserId'))
  }
  get canChooseAudience(): boolean {
    return false
  }
  /** The site hasn't said yet whether they can. */
  get mayChooseAudience(): boolean {
    return false
  }

  onWrite(text: Written): void {
    this.statusText = text
  }
  async chooseAudience(): Promise<void> {
    const { sSubjectType, iSubjectId: iItemId } = this.subject
    const chosen = this.privacyList
    const wall = { sItemType: sSubjectType === 'activity' ? 'user' : sSubjectType, iItemId }
    this.privacyList = (await openModal(() => import('./audience-picker.vue'), { chosen, wall })) ?? this.privacyList
  }
  async tagFriends(): Promise<void> {
    const chosen = this.tagFriendsList
    this.tagFriendsList = (await openModal(() => import('./tag-friends.vue'), { chosen })) ?? this.tagFriendsList
  }

  /** Only used with `attachments`. */
  async onAddLocation(): Promise<void> {}

  protected getText(): string {
    return this.isAdvFeed ? toTokens(this.statusText) : this.statusText.text
  }

  /** What the site is sent for all that the form shows, save for what is attached. */
  protected getPostFields() {
    const text = this.getText()
    const { lat, lng } = this.location?.getCoords() ?? {}
    return {
      sContent: text,
      body_html: text,
      friendValues: this.tagFriendsList.map(friend => friend.getId()),
      ...toLists(this.privacyList),
      ...(this.location && { checkinValue: this.location.getTitle(), checkin_lat: lat, checkin_long: lng }),
    }
  }

  /** Says what is missing. */
  protected isValidData(): boolean {
    if (!this.getText()) void $modal.alert(t('Please enter your message'))
    return !!this.getText()
  }

  async onSave(): Promise<void> {
    if (this.isProcessing || this.isLeaving || !this.isValidData()) return
    const reply = await this.save()
    if (reply) this.onSaved(reply)
  }

  /** Answers undefined if the site has refused it. The member has read why by then. */
  protected save(): Promise<Reply | undefined> {
    const { complete: data, transmit: via, whenSaved: whenDone, getSavedMessage: toast } = this
    return this.send('feed/post', data, { via, whenDone, toast })
  }

  /** What is sent, as soon as all of it is there. */
  protected async complete(): Promise<object> {
    await this.attachments?.finish()
    return { ...this.subject, ...this.getPostFields() }
  }
  protected transmit(post: object): Promise<Reply> {
    return this.attachments!.sendAlong('feed/post', 'aAttachment')(post)
  }

  /** The site first has to work on it: until then the post is in no feed. */
  protected get hasVideo(): boolean {
    return this.attachments?.attachmentItem?.sType === 'video_upload'
  }

  /** Runs once the site has saved the post, even if this screen is closed by then. */
  protected whenSaved(): void {
    this.entered.markSaved()
    // The feed to which the member comes back shows it at its top.
    if (!this.hasVideo) $globalData.set(NEW_POST, getDataVersion())
  }
  /** What the site says to it. */
  protected getSavedMessage({ message = '' }: Reply): string {
    return message
  }

  protected onSaved(_reply: Reply): void {
    // No second tap until the next screen is there.
    this.isLeaving = true
    this.goBack()
  }
}
