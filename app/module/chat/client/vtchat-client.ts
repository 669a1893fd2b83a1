import { markRaw, onScopeDispose, watch } from 'vue'
import { type Id, readList, readText, type Text } from '@/global/request/values'
import { choosePictures, toDataUrl } from '@/global/file/camera'
import { device } from '@/global/device/state'
import { $modal } from '@/global/dialog/modal'
import { t } from '@/global/language/language'
import { isInactive, Pace } from '@/global/device/pace'
import { $http2 } from '@/global/request/http2'
import { HttpError, Unanswered } from '@/global/request/reply'
import { repeat } from '@/global/visit/repeat'
import { $viewer } from '@/global/session/viewer'
import { escapeHTML } from '@/global/text/markup'
import { $site } from '@/settings/site'
import { ChatClient } from './chat-client'
import { vtchat } from './chat-kinds'
import { countLost, type Outgoing, UNTITLED } from './outgoing'
import { until, wait } from './until'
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
/** A line that says nothing of a message for so long is dead. */
const LONGEST_WAY = 30_000

const getFileName = (address: unknown) => readText(address).split('/').at(-1)

/** The chat with a server of its own: messages come and go over a socket. */
export class VtchatClient extends ChatClient {
  config?: Config
  readonly socket: VtchatWebsocket
  /** The last connection has ended before the server had said a word: it may know the member by another id now. */
  private isDoubtful = false
  private readonly pace: Pace

  constructor() {
    super(vtchat)
    this.pace = markRaw(new Pace(this.connect))
    this.socket = new VtchatWebsocket({
      getAddress: this.getAddress,
      opened: this.greet,
      heard: this.trust,
      lost: () => this.pace.retry(),
      echoed: message => this.receive([message]),
    })
    onScopeDispose(() => this.pace.stop())
    // What was connected before may be dead by now, without a sign.
    watch(
      () => !isInactive() && [device.network],
      isHere => void (isHere && this.socket.isOpen && this.pace.runNow()),
      { flush: 'sync' },
    )
  }

  override start(): void {
    void this.connect()
    repeat(AGENT_PERIOD, this.checkIn)
  }

  /** Asks who the member is on the chat server, or goes there. */
  private async connect(): Promise<void> {
    this.socket.disconnect()
    const isFirst = !this.config
    if ((isFirst || this.isDoubtful) && !(await this.updateConfig())) return this.pace.retry()
    if (isFirst) return this.pace.scheduleNext()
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
    this.pace.pause()
    this.socket.write('authConnectionWithPlatform', this.getIdentity())
    void this.checkIn()
  }
  private trust(): void {
    this.isDoubtful = false
    this.pace.resetFailures()
  }
  /** Also now and then: a line may be dead without a sign. */
  private async checkIn(): Promise<void> {
    void this.poll('vtchat/update_agent')
    await this.lookAt([...this.ends.keys()])
  }

  override isConnected(): boolean {
    return this.socket.isOpen && super.isConnected()
  }

  sendSticker(partner: Id, sticker: Outgoing['sticker']): void {
    this.write(partner, { sticker })
  }
  sendPhotos(partner: Id, paths: string[]): void {
    if (paths.length) this.write(partner, { photos: paths.map(path => ({ path })) })
  }
  /** Photos that were lost with the last run of the app have to be chosen again. */
  override async retry(sent: Outgoing): Promise<void> {
    if (countLost(sent)) {
      const paths = await choosePictures(Infinity)
      if (!paths.length) return
      sent.photos = [...sent.photos!.filter(({ file }) => file), ...paths.map(path => ({ path }))]
    }
    await super.retry(sent)
  }
  /** Photos for this partner are on their way to the server. */
  isUploading(partner: Id): boolean {
    return this.outbox
      .to(partner)
      .some(({ status, photos }) => status === 'sending' && photos?.some(({ file }) => !file))
  }

  /** The camera takes the app off the screen, which may have ended the connection. */
  protected override async prepare(sent: Outgoing): Promise<boolean> {
    await until(() => device.isOnline || this.closed)
    return (await this.upload(sent)) && super.prepare(sent)
  }

  /** Its echo tells that it has arrived, or the conversation, once there is another line. */
  protected override async deliver(sent: Outgoing): Promise<void> {
    const { partner: iReceiverId, text = '', sticker, photos } = sent
    const files = photos?.map(({ file }) => file)
    const content = files ? { files: JSON.stringify(files) } : { iStickerId: sticker?.id }
    const action = files ? 'sendMessageWithFiles' : 'sendMessageAsText'
    this.socket.write(action, { iReceiverId, ...this.getIdentity(), ...content, sText: text })
    void this.follow(sent)
  }
  private async follow(sent: Outgoing): Promise<void> {
    await Promise.race([until(() => !this.outbox.has(sent) || !this.socket.isOpen), wait(LONGEST_WAY)])
    if (!this.outbox.has(sent)) return
    if (this.socket.isOpen) this.pace.runNow()
    await this.giveUp(sent)
  }

  /** Emoticons come back as pictures. */
  protected override readOwn(message: Record<string, any>): Record<string, any> {
    if (message.sType === 'sticker') return message
    const emoticons = readList(this.config?.aEmoticon)
    const sText = readText(message.sText).replace(/<img\b[^>]*\bsrc="([^"]*)"[^>]*>/gi, (picture, address) => {
      const found = emoticons.find(({ sImage }) => sImage && getFileName(sImage) === getFileName(address))
      return escapeHTML(found?.sText) || picture
    })
    return { ...message, sText }
  }

  /** Answers whether the server has all of its photos. */
  private async upload(sent: Outgoing): Promise<boolean> {
    for (const photo of sent.photos ?? []) {
      if (photo.file) continue
      const fileData = await toDataUrl(photo.path!).catch(console.warn)
      if (!fileData) {
        this.outbox.drop(sent)
        void $modal.alert(t('This photo can not be read'))
        return false
      }
      const data = { iReceiverId: sent.partner, fileName: UNTITLED, fileData }
      // Nobody sees it before the message: if its answer gets lost, nothing was sent.
      const lose = (error: unknown) => {
        throw error instanceof Unanswered ? new HttpError(error.status) : error
      }
      const via = () => $http2.post('vtchat/upload', data, { needs: 'id' }).catch(lose)
      const options = { via, toast: false, failText: 'Can not load data from server' } as const
      const reply = await this.ask('vtchat/upload', data, options)
      if (!reply) return false
      photo.file = { id: reply.id, name: reply.name, type: reply.type }
    }
    return true
  }
}
