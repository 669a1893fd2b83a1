import { watch } from 'vue'
import { BaseController } from '@/global/base/base-controller'
import { choosePictures } from '@/global/device/camera'
import { closeKeyboard, device } from '@/global/device/state'
import { toAddress } from '@/global/navigation/address'
import { getClient } from '../client/clients'
import { ChatPartner } from '../list/partner'
import { VtchatMessageList } from './message-list'

/** A conversation over the chat's own server, with emoticons, stickers and photos. */
export class ConversationPage extends BaseController {
  readonly client = getClient('vtchat')
  readonly partner: ChatPartner
  readonly thread: VtchatMessageList
  /** The panel with emoticons and stickers. */
  isOpen = false
  tab = 'emoticons'
  isProcessingFile = false

  constructor(private readonly id: string) {
    super()
    this.partner = this.client.partners.get(id) ?? ChatPartner.from({ user_id: id })
    this.thread = new VtchatMessageList(this.client, id)
    void this.getObjData()
    // Without a connection there may have been no answer.
    watch(this.client.isConnected, () => void (this.partner.getTitle() || this.getObjData()))
    watch(
      () => device.keyboardHeight,
      height => (this.isOpen &&= !height),
    )
  }

  private async getObjData(): Promise<void> {
    // Not a poll: one for another partner may still be under way.
    this.partner.merge(await this.client.ask('user/detail', { iUserId: this.id }, { isPoll: true, quiet: true }))
  }

  /** Together with the keyboard it would leave no room for what is being answered. */
  toggle(): void {
    this.isOpen = !this.isOpen
    if (this.isOpen) void closeKeyboard()
  }
  addEmoticon(text: string): void {
    this.client.setDraft(this.id, (this.client.drafts[this.id] ?? '') + text)
  }
  onSendSticker(sticker: number | string): void {
    this.isOpen = false
    this.client.sendSticker(this.id, sticker)
  }
  sendText(text: string): boolean {
    return this.client.sendText(this.id, text)
  }

  async onPhotoClick(): Promise<void> {
    if (this.isProcessingFile) return
    const pictures = await choosePictures(Infinity)
    this.isProcessingFile = true
    await this.client.sendPhotos(this.id, pictures).finally(() => (this.isProcessingFile = false))
  }

  onPageSetting(): Promise<void> {
    const run = () => this.goToPage(toAddress('vtchat', this.id, 'history'))
    return this.openSheet([{ text: 'View old conversations', run }])
  }
}
