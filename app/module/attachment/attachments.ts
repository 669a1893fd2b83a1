import { BaseController } from '@/global/base/base-controller'
import { firstText, type Id, readText } from '@/global/request/values'
import { getPicture, claimRestoredJpeg, pickVideo, type PictureSource } from '@/global/file/camera'
import { askForText } from '@/global/dialog/ask-for-text'
import { $modal } from '@/global/dialog/modal'
import { openSheet } from '@/global/dialog/overlay'
import { t } from '@/global/language/language'
import { $http2 } from '@/global/request/http2'
import type { Reply } from '@/global/request/reply'
import { SITE_MESSAGE } from '@/global/request/send'
import { sendFile } from '@/global/file/upload'
import { $viewer } from '@/global/session/viewer'
import { completeUrl } from '@/global/text/markup'
import { PENDING_FILE } from '@/global/visit/nested-texts'
import { confirmNewPick, waitForPickedPhotos } from '@/global/visit/picks'
import { findUpload } from '@/module/photo/find-uploaded'

/** A photo, video, link or place that is added to a text. Links and videos have the fields that the site returns. */
export interface Attachment {
  sType: 'photo' | 'video_upload' | 'video' | 'core_link' | 'location'
  /** The address of a file on the device. */
  sPath?: string
  /** An upload of this photo has begun before. If it got no response, the photo may be on the site already. */
  mayHaveArrived?: boolean
  [field: string]: any
}

/** The site's numbers for where a video comes from. */
const YOUTUBE = 1
const VIMEO = 2

/**
 * How a video or a link is looked up by its address: the texts of the dialog, the request, and how its reply is read.
 */
const lookUps = {
  video: {
    title: 'Attach Video',
    message: 'Paste YouTube/Vimeo URL',
    api: 'video/parser',
    replyNeeds: 'iVideoId',
    getData: (sLink: string) => ({ sLink, iType: /vimeo.com/i.test(sLink) ? VIMEO : YOUTUBE, sParentType: '' }),
    read: (reply: Reply): Attachment => ({ ...reply, sType: 'video' }),
  },
  link: {
    title: 'Attach Link',
    message: 'http://www.example.com',
    api: 'link/preview',
    replyNeeds: 'sLink',
    getData: (sLink: string) => ({ sLink: completeUrl(sLink) }),
    read: (reply: Reply): Attachment => ({
      ...reply,
      sTitle: firstText(reply.sTitle, reply.sLink),
      sDescription: readText(reply.sDescription),
      sType: 'core_link',
    }),
  },
} as const
type LookUp = keyof typeof lookUps

/** A video or a link that is being looked up. */
interface PendingLookUp {
  lookUp: LookUp
  address: string
}

/** Waits until the member has picked a file. If they have picked none, there is no attachment. */
async function createFromFile(
  sType: Attachment['sType'],
  picked: Promise<string | undefined>,
): Promise<Attachment | undefined> {
  const sPath = await picked
  return sPath ? { sType, sPath } : undefined
}

/** What is sent along with the text, by type of attachment. Other types are sent by requests of their own: see `AddPost`. */
const sentFields: Partial<Record<Attachment['sType'], (item: Attachment) => object>> = {
  photo: item => ({ photo_id: item.iPhotoId, type: 'photo' }),
  core_link: item => ({
    uri: item.sLink,
    title: item.sTitle,
    description: item.sDescription,
    thumb: item.sDefaultImage,
    type: 'link',
  }),
  video: item => ({
    photo_id: item.iPhotoId,
    video_id: item.iVideoId,
    title: item.sTitle,
    description: item.sDescription,
    type: 'video',
  }),
}

/** Uploads a photo, unless an earlier upload has arrived without a response. Returns the photo's id. */
async function uploadPhoto(photo: Attachment): Promise<Id> {
  const { sPath: src = '', mayHaveArrived } = photo
  const parent = { sParentType: 'user', iParentId: $viewer.get('iUserId') }
  const uploaded = mayHaveArrived ? await findUpload(src, parent) : undefined
  if (uploaded?.id) return uploaded.id
  photo.mayHaveArrived = true
  // If the response is lost, the kind `load` reports "not sent", and not "may have arrived". That's right for the member,
  // because nobody sees the photo before the text has been sent.
  const reply = await sendFile('photo/upload', src, {}, { kind: 'load', replyNeeds: 'iPhotoId' })
  return reply.iPhotoId
}

/**
 * Holds the attachment of a post or a message, which can have only one. `AttachmentBar` adds it, and `AttachmentPreview`
 * shows it. It's sent like this:
 *
 *     const data = async () => {
 *       await this.attachments.ensureAttachmentReady()
 *       return { sContent: this.text }
 *     }
 *     await this.send('feed/post', data, { request: this.attachments.createSender('feed/post', 'aAttachment') })
 */
export class Attachments extends BaseController {
  attachmentItem?: Attachment
  /**
   * The attachment that is being added: a link is being looked up, or the member is taking or choosing a photo. Resolves to
   * undefined if that fails.
   */
  private pendingItem?: Promise<Attachment | undefined>
  private pendingLookUp?: PendingLookUp

  /** With `isQuiet`, the site's message about a video or link isn't shown. */
  constructor(private readonly isQuiet = false) {
    super()
  }

  get isProcessingAttach(): boolean {
    return !!this.pendingItem
  }

  /** Returns what is stored with an unfinished post or message, for `restoreStored`. */
  toJSON(): unknown {
    if (!this.isProcessingAttach) return this.attachmentItem
    return this.pendingLookUp ?? { sType: 'photo', sPath: PENDING_FILE }
  }

  /**
   * Restores what `toJSON` has returned. A link or video that was being looked up is looked up again. If a photo has no
   * file, this asks Android for the photo that the member was taking when the app was ended.
   */
  restoreStored(stored?: Attachment | PendingLookUp): void {
    if (stored && 'lookUp' in stored) return void this.attach(this.loadPreview(stored.lookUp, stored.address))
    // After a restart of the app, `sPath` is null if its file is gone.
    const lacksFile = stored?.sPath === null || stored?.sPath === PENDING_FILE
    this.attachmentItem = lacksFile ? undefined : stored
    if (lacksFile) void this.attach(createFromFile('photo', claimRestoredJpeg()))
  }

  /** Shows a message if there is an attachment already, or one is being added. In that case, it returns true. */
  isAttached(): boolean {
    const isTaken = !!this.attachmentItem || this.isProcessingAttach
    if (isTaken)
      void $modal.alert(
        t('Cannot contain more than one item. Please remove the current selection before adding another item.'),
      )
    return isTaken
  }
  /**
   * Whether an attachment can be added. If not, `isAttached` shows why. While a photo is being read, the member can pick
   * another one.
   */
  private async canAdd(): Promise<boolean> {
    if (this.pendingLookUp) return false
    if (!this.isProcessingAttach) return !this.isAttached()
    const isAgreed = await confirmNewPick()
    // The photo may have been read while the member was asked.
    if (isAgreed) this.removeAttachment()
    return isAgreed
  }

  async onAddPhoto(source: PictureSource): Promise<void> {
    if (await this.canAdd()) await this.attach(createFromFile('photo', getPicture(source)))
  }
  async onAddVideoFromDevice(): Promise<void> {
    if (await this.canAdd()) await this.attach(createFromFile('video_upload', pickVideo()))
  }

  /** Adds an attachment once it's loaded or chosen. Returns false if it can't be loaded, or if nothing was chosen. */
  private async attach(pendingItem: Promise<Attachment | undefined>): Promise<boolean> {
    this.pendingItem = pendingItem
    const added = await pendingItem
    // If a stored attachment was restored while this was waiting, that one stays.
    this.attachmentItem ??= added
    // The member may have begun to add another one.
    if (this.pendingItem === pendingItem) this.pendingItem = undefined
    return !!added
  }

  /** Asks where the video is: on the web or on the device. Only shows a message if there is an attachment already. */
  async onAddVideo(): Promise<void> {
    if (!(await this.canAdd())) return
    await openSheet([
      { text: 'Add From URL', run: () => this.attachByAddress('video') },
      { text: 'Upload From Device', run: this.onAddVideoFromDevice },
    ])
  }
  async onAddLink(): Promise<void> {
    if (await this.canAdd()) await this.attachByAddress('link')
  }

  private async attachByAddress(kind: LookUp): Promise<void> {
    const { title, message } = lookUps[kind]
    // If nothing is found at this address, the dialog still has it when it opens again.
    await askForText(t(message), title, address => this.attach(this.loadPreview(kind, address)))
  }

  private async loadPreview(kind: LookUp, address: string): Promise<Attachment | undefined> {
    const { api, replyNeeds, getData, read } = lookUps[kind]
    this.pendingLookUp = { lookUp: kind, address }
    const toast = this.isQuiet ? false : SITE_MESSAGE
    const reply = await this.send(api, getData(address), { kind: 'load', replyNeeds, toast })
    this.pendingLookUp = undefined
    return reply && read(reply)
  }

  removeAttachment(): void {
    this.attachmentItem = undefined
  }

  /**
   * To be called before a text is sent. Waits for an attachment that is being added. If that fails or is cancelled,
   * this throws, so that the text isn't sent without the attachment.
   */
  async ensureAttachmentReady(): Promise<void> {
    const { pendingItem } = this
    if (!pendingItem) return
    const isWanted = await waitForPickedPhotos()
    if (!isWanted) return
    const added = await pendingItem
    // No message is needed: the member has chosen nothing, or has already read that their link can't be found.
    if (!added) this.cancelAction()
  }

  /** Returns the option `request` for `send`. It uploads a photo first, and throws if that fails. */
  createSender(api: string, attachmentField: string): (text: object) => Promise<Reply> {
    return async text => {
      const item = this.attachmentItem
      // If the site has refused the text before, its photo is already uploaded.
      if (item?.sType === 'photo') item.iPhotoId ??= await uploadPhoto(item)
      const attachment = item && sentFields[item.sType]?.(item)
      return $http2.post(api, attachment ? { ...text, [attachmentField]: attachment } : text)
    }
  }
}
