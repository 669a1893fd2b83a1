import { markRaw, watch } from 'vue'
import { type Id, readList, readText, type Text } from '@/global/request/values'
import { askForPictures, toDataUrl } from '@/global/file/camera'
import { device } from '@/global/device/state'
import { $modal } from '@/global/dialog/modal'
import { t } from '@/global/language/language'
import { isInBackgroundOrOffline, Pace } from '@/global/device/pace'
import { HttpError, type Reply, Unanswered } from '@/global/request/reply'
import { repeat } from '@/global/visit/repeat'
import { $viewer } from '@/global/session/viewer'
import { escapeHTML } from '@/global/text/markup'
import { $site } from '@/settings/site'
import { ChatClient } from './chat-client'
import { vtchat } from './chat-kinds'
import { countLostPhotos, type Outgoing, UNTITLED } from './outgoing'
import { until, wait } from './until'
import { VtchatWebsocket } from './vtchat-websocket'

/** The settings that the chat server has for its clients. */
interface Config {
  /** The member's id on the chat server. */
  sUserIdHash?: string
  iPort?: number | string
  iStunnelPort?: number | string
  sPicUrl?: string
  aEmoticon?: { sTitle?: Text; sText?: Text; sImage?: string }[] | false | null
  aSticker?: { sTitle?: Text; iStickerId: number | string; sImage?: string }[] | false | null
}

const SYNC_PERIOD = 300_000
/** The server echoes each message that it receives. If no echo has come after this time, the connection is dead. */
const ECHO_TIMEOUT = 30_000

const getFileName = (address: unknown) => readText(address).split('/').at(-1)

/** The client of `vtchat`, which has a server of its own: messages are sent and received over a web socket. */
export class VtchatClient extends ChatClient {
  config?: Config
  readonly socket: VtchatWebsocket
  /** True while the last connection has had no response: the server may know the member by another id now. */
  private mayHaveNewId = false
  /** Repeats `tryToConnect` until the socket is open. */
  private readonly pace: Pace

  constructor() {
    super(vtchat)
    this.pace = markRaw(new Pace(this.tryToConnect))
    this.socket = new VtchatWebsocket({
      getAddress: this.getSocketAddress,
      onOpen: this.startReceiving,
      onResponse: () => {
        this.mayHaveNewId = false
        this.pace.resetFailures()
      },
      onLost: () => this.pace.scheduleRetry(),
      onMessage: message => this.receive([message]),
    })
    // After a pause in the background or a change of the network, the socket may be dead without an event. `flush: 'sync'` has
    // it replaced before anything else can be sent.
    const reconnect = () => {
      if (!isInBackgroundOrOffline()) this.replaceOpenSocket()
    }
    watch([isInBackgroundOrOffline, () => device.network], reconnect, { flush: 'sync' })
  }

  override start(): void {
    void this.tryToConnect()
    repeat(SYNC_PERIOD, this.syncMessages)
  }

  /** Replaces a socket that may be dead, although it seems to be open. `pace` calls `tryToConnect` for that. */
  private replaceOpenSocket(): void {
    if (this.socket.isOpen) this.pace.runNow()
  }

  /** Opens a new socket. The first call only loads the chat's settings, and the socket opens five seconds later. */
  private async tryToConnect(): Promise<void> {
    this.socket.disconnect()
    const isFirst = !this.config
    const needsConfig = isFirst || this.mayHaveNewId
    if (needsConfig && !(await this.updateConfig())) return this.pace.scheduleRetry()
    if (isFirst) return this.pace.scheduleNext()
    this.mayHaveNewId = true
    this.socket.connect()
    // Schedules another attempt, in case this socket doesn't open. `startReceiving` cancels it.
    this.pace.scheduleRetry()
  }

  /** Loads the chat's settings, with the member's id and status. Returns false on failure. */
  async updateConfig(): Promise<boolean> {
    const reply = await this.poll('vtchat/getConfig', { user_id: $viewer.get('iUserId') })
    if (!reply?.config) return false
    this.config = reply.config
    this.applyStatus(reply.usersettings)
    return true
  }

  private getSocketAddress(): string {
    const { vtchatWSUrl } = $site
    const { iPort, iStunnelPort } = this.config ?? {}
    const port = vtchatWSUrl.startsWith('wss') ? Number(iStunnelPort) || 9010 : Number(iPort) || 9009
    return `${vtchatWSUrl}:${port}/chat`
  }

  override getIdentity() {
    return { sUserIdHash: this.config?.sUserIdHash }
  }

  /** Runs once the socket is open. Cancels the next attempt to open it, and loads missed messages. */
  private startReceiving(): void {
    this.pace.pause()
    this.socket.sendAction('authConnectionWithPlatform', this.getIdentity())
    void this.syncMessages()
  }
  /** Runs at each connection, and every five minutes, because a dead socket may have missed messages without an event. */
  private async syncMessages(): Promise<void> {
    // The agent is a text such as "Mobile", which partners see beside "Available".
    void this.poll('vtchat/update_agent')
    await this.loadMissed(this.getPartnersByTime())
  }

  override isConnected(): boolean {
    return this.socket.isOpen && super.isConnected()
  }

  sendSticker(partner: Id, sticker: Outgoing['sticker']): void {
    this.sendViaOutbox(partner, { sticker })
  }
  sendPhotos(partner: Id, paths: string[]): void {
    if (paths.length) this.sendViaOutbox(partner, { photos: paths.map(path => ({ path })) })
  }
  /** First lets the member choose again those photos that were lost because the app was closed before their upload. */
  override async retry(sent: Outgoing): Promise<void> {
    if (countLostPhotos(sent)) {
      const paths = await askForPictures(Infinity)
      if (!paths.length) return
      sent.photos = [...sent.photos!.filter(({ file }) => file), ...paths.map(path => ({ path }))]
    }
    await super.retry(sent)
  }
  isUploadingPhotosTo(partner: Id): boolean {
    return this.outbox
      .getAllTo(partner)
      .some(({ status, photos }) => status === 'sending' && photos?.some(({ file }) => !file))
  }

  /** Uploads the message's photos, and then waits for the socket, which may have closed meanwhile. */
  protected override async prepareToSend(sent: Outgoing): Promise<boolean> {
    await until(() => device.isOnline)
    return (await this.uploadPhotos(sent)) && super.prepareToSend(sent)
  }

  /** Doesn't wait until the server confirms the message, because the socket keeps the messages in their order. */
  protected override async sendToServer(sent: Outgoing): Promise<void> {
    const { partner: iReceiverId, text: sText = '', sticker, photos } = sent
    const data = { iReceiverId, ...this.getIdentity(), sText }
    if (photos) {
      const files = JSON.stringify(photos.map(({ file }) => file))
      this.socket.sendAction('sendMessageWithFiles', { ...data, files })
    } else this.socket.sendAction('sendMessageAsText', { ...data, iStickerId: sticker?.id })
    void this.trackDelivery(sent)
  }
  /**
   * Waits until the server has echoed the message. If no echo comes, replaces the socket and looks for the message in its
   * conversation.
   */
  private async trackDelivery(sent: Outgoing): Promise<void> {
    await Promise.race([until(() => sent.state === 'delivered' || !this.socket.isOpen), wait(ECHO_TIMEOUT)])
    if (sent.state === 'delivered') return
    this.replaceOpenSocket()
    await this.checkDelivery(sent)
  }

  /** The server turns emoticons into pictures. This turns them back into text. */
  protected override restoreTypedText(message: Record<string, any>): Record<string, any> {
    if (message.sType === 'sticker') return message
    const emoticons = readList(this.config?.aEmoticon)
    const sText = readText(message.sText).replace(/<img\b[^<>]*>/gi, picture => {
      const address = /\bsrc="([^"]*)"/i.exec(picture)?.[1] ?? ''
      const found = emoticons.find(({ sImage }) => sImage && getFileName(sImage) === getFileName(address))
      return escapeHTML(found?.sText) || picture
    })
    return { ...message, sText }
  }

  /**
   * Leaves out photos that can't be read, because no retry would help. Without any other photo, the message is removed. Returns
   * false then, and if an upload fails.
   */
  private async uploadPhotos(sent: Outgoing): Promise<boolean> {
    for (const photo of sent.photos ?? []) {
      if (photo.file) continue
      const fileData = await toDataUrl(photo.path!).catch(console.warn)
      if (!fileData) {
        sent.photos = sent.photos!.filter(other => other !== photo)
        void $modal.alert(t('This photo can not be read'))
        continue
      }
      const reply = await this.uploadPhoto({ iReceiverId: sent.partner, fileName: UNTITLED, fileData })
      if (!reply) return false
      photo.file = { id: reply.id, name: reply.name, type: reply.type }
    }
    const isEmpty = sent.photos?.length === 0
    if (isEmpty) this.outbox.remove(sent)
    return !isEmpty
  }
  private uploadPhoto(data: object): Promise<Reply | undefined> {
    // If the response is lost, the photo may be on the server, but nobody can see it there without the message. So the
    // upload can simply be repeated, and the member needn't read that it "may have arrived".
    const throwFailure = (error: unknown) => {
      throw error instanceof Unanswered ? new HttpError(error.status) : error
    }
    const request = () => this.post('vtchat/upload', data, { replyNeeds: 'id' }).catch(throwFailure)
    return this.request('vtchat/upload', data, { request, toast: false, failText: 'Can not load data from server' })
  }
}
