import { watch } from 'vue'
import { BaseController } from '@/global/base/base-controller'
import { Loader } from '@/global/base/load/loader'
import type { Id } from '@/global/request/values'
import { askForPictures, claimRestoredJpeg } from '@/global/file/camera'
import { closeKeyboard, device } from '@/global/device/state'
import { toAddress } from '@/global/navigation/address'
import { getClient } from '../client/clients'
import { ChatPartner } from '../list/partner'
import { ChatThread } from '../thread/chat-thread'
import { VtchatMessage } from './message'

/** The screen of a conversation in `vtchat`, which also has emoticons, stickers and photos. */
export class ConversationPage extends BaseController {
  readonly client = getClient('vtchat')
  readonly partner: ChatPartner
  readonly thread: ChatThread<VtchatMessage>
  /** Whether the panel with emoticons and stickers is open. */
  isPanelOpen = false
  /** The open tab of the panel with emoticons and stickers. */
  tab = 'emoticons'

  constructor(private readonly id: string) {
    super()
    this.partner = this.client.partners.get(id) ?? ChatPartner.from({ user_id: id })
    this.client.partners.set(id, this.partner)
    this.thread = new ChatThread(this.client, id, VtchatMessage)
    // If the list of partners hasn't loaded, only the partner's id is known. This loads the name.
    const loader = new Loader<object>(
      'user/detail',
      { iUserId: id },
      {
        staysOnRefusal: true,
        quiet: true,
        request: data => this.client.poll('user/detail', data),
        onReply: reply => void this.partner.merge(reply),
      },
    )
    // If the phone has closed the app while the camera was open, the photo that was taken is sent now.
    void claimRestoredJpeg().then(photo => this.client.sendPhotos(id, photo ? [photo] : []))
    // Without a connection, the request for the name fails, so it's repeated once there is one.
    watch(this.client.isConnected, () => {
      if (!this.partner.getTitle()) void loader.refresh()
    })
    // The keyboard and the panel together would leave no room for the messages.
    watch(
      () => device.keyboardHeight,
      height => {
        if (height) this.isPanelOpen = false
      },
    )
  }

  /** Opens or closes the panel. Opening it closes the keyboard. */
  toggleEmoticons(): void {
    this.isPanelOpen = !this.isPanelOpen
    if (this.isPanelOpen) void closeKeyboard()
  }
  addEmoticon(text: string): void {
    this.client.useDraft(this.id).entered.text += text
  }
  onSendSticker({ id, image, name }: { id: Id; image: string; name: string }): void {
    this.isPanelOpen = false
    this.client.sendSticker(this.id, { id, image, name })
  }

  isProcessingFile(): boolean {
    return this.client.isUploadingPhotosTo(this.id)
  }
  async onPhotoClick(): Promise<void> {
    if (!this.isProcessingFile()) this.client.sendPhotos(this.id, await askForPictures(Infinity))
  }

  /** Opens the menu with the link to older messages. */
  onPageSetting(): Promise<void> {
    const run = () => this.goToPage(toAddress('vtchat', this.id, 'history'))
    return this.openSheet([{ text: 'View old conversations', run }])
  }
}
