import { markRaw, onScopeDispose, watch } from 'vue'
import { type Id, readList, readText, type Text } from '@/global/request/values'
import { choosePictures, toDataUrl } from '@/global/file/camera'
import { device } from '@/global/device/state'
import { $modal } from '@/global/dialog/modal'
import { t } from '@/global/language/language'
import { isAway, Pace } from '@/global/device/pace'
import { repeat } from '@/global/visit/repeat'
import { $viewer } from '@/global/session/viewer'
import { escapeHTML } from '@/global/text/markup'
import { $site } from '@/settings/site'
import { ChatClient, LONGEST_WAIT } from './chat-client'
import { vtchat } from './chat-kinds'
import { countLost, type Outgoing } from './outgoing'
import { until } from './until'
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

const AGENT_PERIOD = 300_000
/** While nothing comes, so often the server is asked whether it's there. */
const ASK_PERIOD = 30_000
/** If it said nothing so many times in a row, it isn't asked any more. */
const MOST_SILENCES = 2
/** A text that takes so long has got lost. */
const LONGEST_WAY = 120_000

const getFileName = (address: unknown) => readText(address).split('/').at(-1)

/** The chat with a server of its own: messages come and go over a socket. */
export class VtchatClient extends ChatClient {
  config?: Config
  readonly socket: VtchatWebsocket
  /** The last connection has ended before the server had said a word: it may know the member by another id now. */
  private isDoubtful = false
  /** The server was asked on this connection whether it's there, and has said nothing since. */
  private isAsked = false
  /** So many connections in a row were given up for that. */
  private silences = 0
  private readonly pace: Pace
  private readonly agentPace: Pace

  constructor() {
    super(vtchat)
    this.pace = markRaw(new Pace(this.connect))
    this.agentPace = markRaw(new Pace(this.registerAgent, AGENT_PERIOD))
    this.socket = new VtchatWebsocket({
      getAddress: this.getAddress,
      opened: this.greet,
      heard: this.trust,
      lost: () => this.pace.retry(),
      echoed: message => this.receive([message]),
    })
    onScopeDispose(() => [this.pace, this.agentPace].forEach(pace => pace.stop()))
    // What was connected before may be dead by now, without a sign.
    watch(
      () => !isAway() && [device.network],
      isHere => void (isHere && this.socket.isOpen && this.pace.hurry()),
    )
  }

  override start(): void {
    void this.connect()
    repeat(ASK_PERIOD, this.askWhetherThere)
  }

  /** Asks who the member is on the chat server, or goes there. */
  private async connect(): Promise<void> {
    const isFirst = !this.config
    if ((isFirst || this.isDoubtful) && !(await this.updateConfig())) return this.pace.retry()
    if (isFirst) {
      void this.outbox.resume()
      return this.pace.again()
    }
    if (this.closed) return
    this.isDoubtful = true
    this.socket.connect()
    // One that takes longer is given up.
    this.pace.retry()
  }

  /** Answers whether it has come. */
  async updateConfig(): Promise<boolean> {
    const reply = await this.poll('vtchat/getConfig', { user_id: $viewer.get('iUserId') })
    if (!reply?.config) return false
    this.config = reply.config
    this.takeStatus(reply.usersettings)
    return true
  }

  private getAddress(): string {
    const { vtchatWSUrl } = $site
    const { iPort, iStunnelPort } = this.config ?? {}
    const port = vtchatWSUrl.startsWith('wss') ? Number(iStunnelPort) || 9010 : Number(iPort) || 9009
    return `${vtchatWSUrl}:${port}/chat`
  }

  override getIdentity() {
    return { sUserIdHash: this.config?.sUserIdHash }
  }

  private greet(): void {
    this.pace.rest()
    if (this.isAsked) this.silences++
    this.isAsked = false
    this.authenticate(false)
    this.agentPace.hurry()
    this.breaks++
    void this.readMissed()
  }
  private authenticate(isAnswered: boolean): void {
    this.socket.write('authConnectionWithPlatform', this.getIdentity(), isAnswered)
  }
  /** Nothing else makes the server answer unless somebody writes. But it may do so only once for each connection. */
  private async askWhetherThere(): Promise<void> {
    if (!this.socket.isOpen || this.silences === MOST_SILENCES) return
    this.isAsked = true
    this.authenticate(true)
  }
  private trust(): void {
    if (this.isAsked) this.silences = 0
    this.isAsked = false
    this.isDoubtful = false
    this.pace.forgive()
  }
  private registerAgent(): void {
    void this.poll('vtchat/update_agent')
    this.agentPace.again()
  }

  isConnected(): boolean {
    return this.socket.isOpen && device.isOnline
  }

  sendSticker(partner: Id, sticker: Outgoing['sticker']): void {
    this.write(partner, { sticker })
  }
  sendPhotos(partner: Id, pictures: string[]): void {
    if (pictures.length) this.write(partner, { pictures, files: [] })
  }
  /** Photos that were lost with the last run of the app have to be chosen again. */
  override async retry(sent: Outgoing): Promise<void> {
    if (countLost(sent)) {
      const pictures = await choosePictures(Infinity)
      if (!pictures.length) return
      sent.pictures = [...sent.files!.map(() => ''), ...pictures]
    }
    this.outbox.retry(sent)
  }
  /** Photos for this partner are on their way to the server. */
  isUploading(partner: Id): boolean {
    return this.outbox
      .to(partner)
      .some(({ status, pictures, files }) => status === 'sending' && pictures && pictures.length > files!.length)
  }

  /** Its echo tells that it has arrived. */
  protected override async transmit(sent: Outgoing): Promise<boolean> {
    if (!(await this.upload(sent))) return false
    // The camera takes the app off the screen, which may have ended the connection.
    await until(() => this.isConnected() || this.closed, LONGEST_WAY)
    if (!this.isConnected() || this.closed) return false
    const { partner: iReceiverId, text = '', sticker, files } = sent
    const content = files ? { files: JSON.stringify(files) } : { iStickerId: sticker?.id }
    const action = files ? 'sendMessageWithFiles' : 'sendMessageAsText'
    this.leave(sent)
    sent.isAhead = true
    this.socket.write(action, { iReceiverId, ...this.getIdentity(), ...content, sText: text })
    await until(() => !this.outbox.has(sent) || !this.socket.isOpen, LONGEST_WAY)
    // What was on its way when the line broke may take a moment.
    await until(() => !this.outbox.has(sent) || this.isConnected(), LONGEST_WAIT)
    return true
  }

  /** Emoticons come back as pictures. */
  protected override toTyped(markup: string): string {
    const emoticons = readList(this.config?.aEmoticon)
    return markup.replace(/<img\b[^>]*\bsrc="([^"]*)"[^>]*>/gi, (picture, address) => {
      const found = emoticons.find(({ sImage }) => sImage && getFileName(sImage) === getFileName(address))
      return escapeHTML(found?.sText) || picture
    })
  }

  /** Answers whether the server has all of its photos. */
  private async upload(sent: Outgoing): Promise<boolean> {
    for (const picture of sent.pictures?.slice(sent.files!.length) ?? []) {
      const fileData = await toDataUrl(picture).catch(console.warn)
      if (!fileData) {
        this.outbox.drop(sent)
        void $modal.alert(t('This picture can not be read'))
        return false
      }
      const data = { iReceiverId: sent.partner, fileName: '[Untitled].jpg', fileData }
      const reply = await this.ask('vtchat/upload', data, {
        toast: false,
        needs: 'id',
        failText: 'Can not load data from server',
      })
      if (!reply) return false
      sent.files!.push({ id: reply.id, name: reply.name, type: reply.type })
    }
    return true
  }
}
