import { onScopeDispose } from 'vue'
import { isSameId, type Text } from '@/global/base/item/values'
import { toDataUrl } from '@/global/device/camera'
import { device } from '@/global/device/state'
import { $modal } from '@/global/dialog/modal'
import { t } from '@/global/language/language'
import { $viewer } from '@/global/session/viewer'
import { $site } from '@/settings/site'
import { ChatClient } from './chat-client'
import { vtchat } from './chat-kinds'
import { VtchatWebsocket } from './vtchat-websocket'

/** What the chat server wants its clients to know. */
interface Config {
  /** The member's id on the chat server. */
  sUserIdHash?: string
  iPort?: number | string
  iStunnelPort?: number | string
  sPicUrl?: string
  aEmoticon?: { sTitle?: Text; sText?: Text; sImage?: string }[] | false | null
  aSticker?: { sTitle?: Text; iStickerId: number | string; sImage?: string }[] | false | null
}

const RETRY = 5000
const AGENT_PERIOD = 300_000
const LONGEST_WAIT_SECONDS = 15

/** The chat with a server of its own: messages come and go over a socket, and show once they come back from there. */
export class VtchatClient extends ChatClient {
  config?: Config
  readonly socket: VtchatWebsocket
  private retry?: ReturnType<typeof setTimeout>
  private agentTimer?: ReturnType<typeof setInterval>
  /** Texts that the server hasn't sent back yet, in their order. */
  private onTheWay: { partner: string; text: string }[] = []

  constructor() {
    super(vtchat)
    this.socket = new VtchatWebsocket({
      getAddress: this.getAddress,
      opened: this.greet,
      lost: this.returnTexts,
      echoed: message => this.receive([message]),
    })
    this.arrived.add(this.noteOwn)
    onScopeDispose(() => {
      clearTimeout(this.retry)
      clearInterval(this.agentTimer)
      this.onTheWay = []
    })
  }

  override start(): void {
    void this.updateConfig()
  }

  async updateConfig(): Promise<void> {
    const reply = await this.poll('vtchat/getConfig', { user_id: $viewer.get('iUserId') })
    if (this.closed) return
    if (!reply?.config) return void (this.retry = setTimeout(this.updateConfig, RETRY))
    this.config = reply.config
    this.takeStatus(reply.usersettings)
    this.socket.tryConnect()
  }

  private getAddress(): string {
    const { vtchatWSUrl } = $site
    const { iPort, iStunnelPort } = this.config ?? {}
    const port = vtchatWSUrl.startsWith('wss') ? Number(iStunnelPort) || 9010 : Number(iPort) || 9009
    return `${vtchatWSUrl}:${port}/chat`
  }

  protected override getIdentity() {
    return { sUserIdHash: this.config?.sUserIdHash }
  }

  private greet(): void {
    this.socket.write('authConnectionWithPlatform', this.getIdentity())
    void this.registerAgent()
    clearInterval(this.agentTimer)
    this.agentTimer = setInterval(this.registerAgent, AGENT_PERIOD)
  }
  private registerAgent() {
    return this.poll('vtchat/update_agent')
  }

  isConnected(): boolean {
    return this.socket.isOpen && device.isOnline
  }

  private noteOwn([message]: Record<string, any>[]): void {
    const { iSenderId, iReceiverId, sType, type } = message ?? {}
    if (!isSameId(iSenderId, $viewer.get('iUserId')) || ['sticker', 'file'].includes(sType || type)) return
    const sent = this.onTheWay.findIndex(({ partner }) => isSameId(partner, iReceiverId))
    if (sent >= 0) this.onTheWay.splice(sent, 1)
  }

  /** They may have arrived or not. They return to the box, and the member decides. */
  private returnTexts(): void {
    const lost = this.onTheWay.splice(0).reverse()
    for (const { partner, text } of lost) this.returnText(partner, text)
    if (lost.some(({ partner }) => !this.isCurrent(partner))) void $modal.alert(t('Message was not delivered'))
  }

  /** Answers whether there was a connection to send it over. */
  private write(iReceiverId: string, { files, iStickerId, sText = '' }: Record<string, any>): boolean {
    if (!this.isConnected()) return false
    const action = files ? 'sendMessageWithFiles' : 'sendMessageAsText'
    this.socket.write(action, { iReceiverId, ...this.getIdentity(), files, iStickerId, sText })
    return true
  }
  sendText(partner: string, text: string): boolean {
    if (!this.isConnected()) return false
    const sent = { partner, text }
    this.onTheWay.push(sent)
    setTimeout(() => this.onTheWay.includes(sent) && this.socket.lose(), LONGEST_WAIT_SECONDS * 1000)
    return this.write(partner, { sText: text })
  }
  sendSticker(partner: string, iStickerId: number | string): boolean {
    return this.write(partner, { iStickerId })
  }

  /** Goes on when the conversation is left. */
  async sendPhotos(iReceiverId: string, pictures: string[]): Promise<void> {
    const files = []
    for (const picture of pictures) {
      const fileData = await toDataUrl(picture).catch(console.warn)
      if (!fileData) return void $modal.alert(t('This picture can not be read'))
      const data = { iReceiverId, fileName: '[Untitled].jpg', fileData }
      const reply = await this.ask('vtchat/upload', data, { toast: false, needs: 'id' })
      if (!reply) return
      files.push({ id: reply.id, name: reply.name, type: reply.type })
    }
    if (!files.length) return
    // The camera takes the app off the screen, which may have ended the connection.
    for (let i = 0; i < LONGEST_WAIT_SECONDS && !this.isConnected(); i++)
      await new Promise(done => setTimeout(done, 1000))
    if (!this.closed && !this.write(iReceiverId, { files: JSON.stringify(files) }))
      void $modal.alert(t('Message was not delivered'))
  }
}
