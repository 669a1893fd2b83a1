import { BaseController } from '@/global/base/base-controller'
import { firstText, type Id, readText } from '@/global/request/values'
import { getPicture, getRestoredPicture, getVideo, type PictureSource } from '@/global/file/camera'
import { askForText } from '@/global/dialog/ask-for'
import { $modal } from '@/global/dialog/modal'
import { openSheet } from '@/global/dialog/overlay'
import { t } from '@/global/language/language'
import { $http2 } from '@/global/request/http2'
import type { Reply } from '@/global/request/reply'
import { sendFile } from '@/global/file/upload'
import { $viewer } from '@/global/session/viewer'
import { completeUrl } from '@/global/text/markup'
import { findUploaded } from '@/module/photo/find-sent'

/** Something added to a text; the site's fields for what it has looked up. */
export interface Attachment {
  sType: 'photo' | 'video_upload' | 'video' | 'core_link' | 'location'
  /** A file of the device. */
  sPath?: string
  [field: string]: any
}

/** What the site looks up by an address: how it's asked for, and what comes of it. */
const lookUps = {
  video: {
    title: 'Attach Video',
    message: 'Paste YouTube/Vimeo URL',
    api: 'video/parser',
    needs: 'iVideoId',
    ask: (sLink: string) => ({ sLink, iType: /vimeo.com/i.test(sLink) ? 2 : 1, sParentType: '' }),
    read: (reply: Reply): Attachment => ({ ...reply, sType: 'video' }),
  },
  link: {
    title: 'Attach Link',
    message: 'http://www.example.com',
    api: 'link/preview',
    needs: 'sLink',
    ask: (sLink: string) => ({ sLink: completeUrl(sLink) }),
    read: (reply: Reply): Attachment => ({
      ...reply,
      sTitle: firstText(reply.sTitle, reply.sLink),
      sDescription: readText(reply.sDescription),
      sType: 'core_link',
    }),
  },
} as const
type LookUp = keyof typeof lookUps

/** In the place of what is only on its way here. */
const COMING = 'file://'

async function toFile(
  sType: Attachment['sType'],
  picked: Promise<string | undefined>,
): Promise<Attachment | undefined> {
  const sPath = await picked
  return sPath ? { sType, sPath } : undefined
}

/** The form in which each type is sent together with the text. The others have requests of their own. */
const bodies: Partial<Record<Attachment['sType'], (item: Attachment) => object>> = {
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

/** Where no answer has come, it may be among the member's photos already. */
async function sendPhoto(item: Attachment): Promise<Id> {
  const { sPath: src = '', mayHaveArrived } = item
  const sent = await findUploaded({ src, mayHaveArrived }, { sParentType: 'user', iParentId: $viewer.get('iUserId') })
  item.mayHaveArrived = true
  return sent?.id ?? (await sendFile('photo/upload', src, {}, { kind: 'load', needs: 'iPhotoId' })).iPhotoId
}

/**
 * The one thing that goes along with a post or a message. `AttachmentBar` adds it, `AttachmentPreview` shows it:
 *
 *     const data = async () => {
 *       await this.attachments.finish()
 *       return { sContent: this.text }
 *     }
 *     await this.send('feed/post', data, { via: this.attachments.sendAlong('feed/post', 'aAttachment') })
 */
export class Attachments extends BaseController {
  attachmentItem?: Attachment
  /** Something is being looked up, or is on its way from the camera or the library. */
  isProcessingAttach = false
  private adding?: Promise<Attachment | undefined>
  /** What is being looked up. */
  private asked?: { lookUp: LookUp; address: string }

  /** `isQuiet`: what the site says to what it has looked up isn't shown. */
  constructor(private readonly isQuiet = false) {
    super()
  }

  /** What counts as entered in a form that holds this: also what is only on its way here. */
  toJSON(): unknown {
    return this.isProcessingAttach ? (this.asked ?? { sType: 'photo', sPath: COMING }) : this.attachmentItem
  }

  /**
   * In a new form, which looks up again what was being looked up. After the end of the app a file of the device is missing,
   * unless the phone hands it over.
   */
  putBack(item?: Attachment): void {
    if (item?.lookUp) return void this.add(this.find(item.lookUp, item.address))
    const isMissing = item?.sPath === null || item?.sPath === COMING
    this.attachmentItem = isMissing ? undefined : item
    if (isMissing) void this.add(toFile('photo', getRestoredPicture()))
  }

  /** Tells the member if there is one already, or on its way. */
  isAttached(): boolean {
    const isTaken = !!this.attachmentItem || this.isProcessingAttach
    if (isTaken)
      void $modal.alert(
        t('Cannot contain more than one item. Please remove the current selection before adding another item.'),
      )
    return isTaken
  }
  private canAdd(): boolean {
    return !this.isProcessingAttach && !this.isAttached()
  }

  async onAddPhoto(source: PictureSource): Promise<void> {
    if (this.canAdd()) await this.add(toFile('photo', getPicture(source)))
  }
  async onAddVideoFromDevice(): Promise<void> {
    if (this.canAdd()) await this.add(toFile('video_upload', getVideo()))
  }

  private async add(item: Promise<Attachment | undefined>): Promise<boolean> {
    this.isProcessingAttach = true
    this.adding = item
    const added = await item
    this.attachmentItem ??= added
    this.adding = undefined
    this.isProcessingAttach = false
    return !!added
  }

  async onAddVideo(): Promise<void> {
    if (!this.canAdd()) return
    await openSheet([
      { text: 'Add From URL', run: () => this.lookUp('video') },
      { text: 'Upload From Device', run: this.onAddVideoFromDevice },
    ])
  }
  async onAddLink(): Promise<void> {
    if (this.canAdd()) await this.lookUp('link')
  }

  private async lookUp(kind: LookUp): Promise<void> {
    const { title, message } = lookUps[kind]
    await askForText(t(message), title, address => this.add(this.find(kind, address)))
  }

  private async find(lookUp: LookUp, address: string): Promise<Attachment | undefined> {
    const { api, needs, ask, read } = lookUps[lookUp]
    this.asked = { lookUp, address }
    const reply = await this.send(api, ask(address), {
      kind: 'load',
      needs,
      ...(this.isQuiet && { toast: false }),
    })
    this.asked = undefined
    return reply && read(reply)
  }

  removeAttachment(): void {
    this.attachmentItem = undefined
  }

  /** A text that is sent meanwhile waits for what is being added, and isn't sent without it. */
  async finish(): Promise<void> {
    // The member has picked nothing after all, or has read by now that their link leads nowhere.
    if (this.adding && !(await this.adding)) this.stop()
  }

  /**
   * What sends a text with what goes along: a photo first, then the text, or nothing of both. `field` is the request's
   * name for it.
   */
  sendAlong(api: string, field: string): (text: object) => Promise<Reply> {
    return async text => {
      const item = this.attachmentItem
      // After a refusal of the text its photo is already on the site.
      if (item?.sType === 'photo') item.iPhotoId ??= await sendPhoto(item)
      const attached = item && bodies[item.sType]?.(item)
      return $http2.post(api, { ...text, ...(attached && { [field]: attached }) })
    }
  }
}
