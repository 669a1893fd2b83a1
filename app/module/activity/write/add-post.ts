import { isSet, readList } from '@/global/request/values'
import { Loader } from '@/global/base/load/loader'
import { canOpenCamera } from '@/global/file/camera'
import { $modal } from '@/global/dialog/modal'
import { openModal } from '@/global/dialog/overlay'
import { t } from '@/global/language/language'
import { $http2 } from '@/global/request/http2'
import type { Reply } from '@/global/request/reply'
import { sendFile } from '@/global/file/upload'
import { $globalData } from '@/global/session/global-data'
import { escapeHTML } from '@/global/text/markup'
import { type Attachment, Attachments } from '@/module/attachment/attachments'
import type { Location } from '@/module/location/location'
import { OPENS_AS_LEFT } from '../post/post'
import { Composer } from './composer'
import type { Emoticon } from './read-post'

/** Turns a place into the post's attachment, which it is in the basic feed. */
const toAttachment = (place: Location): Attachment => ({
  sType: 'location',
  place,
  sTitle: escapeHTML(place.getTitle()),
  sDescription: escapeHTML(place.getDescription()),
  sMap: place.getImageSrc(14, 300, 100),
})

/** A new post, on the news feed or on somebody's wall. */
export class AddPost extends Composer {
  override readonly attachments = new Attachments()

  /**
   * The `action` "camera" opens the camera at once, and "location" the places nearby, but not after a tap on "Write".
   * Without `itemType`, the post is for the news feed.
   */
  constructor(action: string, itemType?: string, itemId?: string) {
    super(itemType ?? 'activity', itemId)
    // What the form begins with isn't the member's own input.
    this.entered.markSaved()
    // The member can start to write before the features are loaded.
    this.isReady = true
    this.loader = new Loader(
      'feed/form_add',
      { sItemType: itemType },
      {
        method: 'post',
        staysOnRefusal: true,
        unreachableText: 'Can not load emoticons from server',
        onReply: this.adaptToFeatures,
      },
    )
    const opensAsLeft = $globalData.get(OPENS_AS_LEFT)
    $globalData.set(OPENS_AS_LEFT, false)
    if (opensAsLeft) return
    // Waits until `keepEntered` has restored an unfinished post, which may already have a photo or a place.
    queueMicrotask(() => {
      const { attachmentItem, isProcessingAttach, onAddPhoto } = this.attachments
      const hasAttachment = !!attachmentItem || isProcessingAttach
      if (action === 'camera' && !hasAttachment && canOpenCamera()) void onAddPhoto('CAMERA')
      if (action === 'location' && !this.hasPlace) void this.onAddLocation()
    })
  }

  override get canChooseAudience(): boolean {
    return this.isAdvFeed && this.isOnOwnWall()
  }

  private get hasPlace(): boolean {
    return !!this.location || this.attachments.attachmentItem?.sType === 'location'
  }

  /** Shows what the site supports here: the basic or the advanced feed, and emoticons. */
  private adaptToFeatures(reply: Reply): void {
    this.isAdvFeed = isSet(reply.isAdvFeed)
    this.aEmoticons = readList<Emoticon>(reply.emoticons)
    const { attachmentItem: item } = this.attachments
    // A place that was chosen before this reply arrived is the attachment. In the advanced feed, it becomes a field of the
    // post instead, because an attached place is sent without the chosen audience.
    if (this.isAdvFeed && item?.sType === 'location') {
      this.location = item.place
      this.attachments.removeAttachment()
    }
  }

  protected override restoreEntered(entered: any): void {
    super.restoreEntered(entered)
    const { statusText, friends, audiences, location } = entered
    // Only the advanced feed has these, so the site has that feed, even if `feed/form_add` fails now. In the basic feed, a video
    // would be sent without its audience, so everybody could see it, and a text without its mentions.
    const needsAdvFeed = [statusText.mentions, friends, audiences].some(list => list.length > 0) || !!location
    if (needsAdvFeed && !this.loader!.isReady) this.isAdvFeed = true
  }

  /** Waits until it's known whether the site has the advanced feed. */
  private async waitForFeatures(): Promise<void> {
    if (!this.loader!.isReady) await this.load()
  }

  /**
   * Returns whether a place can be added, or replaced by another one. In the basic feed, it can't be added to a post that
   * has another attachment, and a message says so.
   */
  private canAddPlace(): boolean {
    return this.isAdvFeed || this.hasPlace || !this.attachments.isAttached()
  }

  override async onAddLocation(): Promise<void> {
    if (!this.canAddPlace()) return
    const place = await openModal(() => import('@/module/location/check-in.vue'), { canRemove: this.hasPlace })
    const isUnchanged = place === undefined
    if (isUnchanged) return
    await this.waitForFeatures()
    // While this was waiting for the site, the member may have added a photo, which mustn't be replaced.
    if (!this.canAddPlace()) return
    // After a tap on "Remove", the place is null.
    if (this.isAdvFeed) this.location = place ?? undefined
    else this.attachments.attachmentItem = place ? toAttachment(place) : undefined
  }

  protected override async preparePostData(): Promise<object> {
    await this.waitForFeatures()
    return super.preparePostData()
  }

  /** A video from the device, or a place that is the attachment, is sent by a request of its own. */
  protected override sendPost(post: object): Promise<Reply> {
    const { attachmentItem: item } = this.attachments
    if (item?.sType === 'video_upload') return this.sendVideo(item.sPath!, post)
    if (item?.sType === 'location') return this.sendCheckIn(item.place)
    return super.sendPost(post)
  }

  private sendCheckIn(place: Location): Promise<Reply> {
    const { lat, lng } = place.getCoords()
    return $http2.post('user/checkin', {
      sLocation: place.getTitle(),
      fLatitude: lat,
      fLongitude: lng,
      iUserId: this.subject.iSubjectId,
      sStatus: this.getText(),
    })
  }

  /** Sends a post with a video from the device. In the basic feed, the site takes only the video and the text. */
  private sendVideo(path: string, post: object): Promise<Reply> {
    const title = t('Untitled')
    const options = { type: 'video' } as const
    if (this.isAdvFeed) return sendFile('feed/post', path, { ...post, upload_video: 1, title }, options)
    const { iSubjectId: parent_id, sSubjectType: parent_type } = this.subject
    return sendFile('video/upload', path, { parent_id, parent_type, status_text: this.getText(), title }, options)
  }

  protected override getSavedMessage(reply: Reply): string {
    return this.hasVideo ? '' : super.getSavedMessage(reply)
  }
  protected override closeForm(reply: Reply): void {
    if (this.hasVideo && !this.closed)
      void $modal.alert(t("Your video is now processing. We will send you a notification when it's ready to view."))
    super.closeForm(reply)
  }
}
