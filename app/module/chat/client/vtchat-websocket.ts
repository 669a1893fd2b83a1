import { markRaw } from 'vue'
import { BaseController } from '@/global/base/base-controller'
import { isRefused, tryParseJson } from '@/global/request/reply'

/** The server's responses to messages, which it sends to both members of the conversation. */
const echoes = ['sendMessageAsTextRes', 'sendMessageWithFilesRes']

interface Settings {
  getAddress: () => string
  /** Called whenever a connection opens, before anything else can be sent. */
  onOpen: () => void
  /** Called for each response that isn't a refusal. It proves that the server knows the member. */
  onResponse: () => void
  /** Called when the connection has closed, but not after `disconnect`. */
  onLost: () => void
  /** Called for each message that the server has received, from a partner or from the member. */
  onMessage: (message: Record<string, any>) => void
}

/** The web socket to the server of `vtchat`. */
export class VtchatWebsocket extends BaseController {
  isOpen = false
  private socket?: WebSocket

  constructor(private readonly settings: Settings) {
    super()
  }

  connect(): void {
    this.disconnect()
    const socket = markRaw(new WebSocket(this.settings.getAddress()))
    socket.onopen = this.reportOpening
    socket.onmessage = this.reportResponse
    socket.onclose = this.reportLoss
    socket.onerror = this.reportLoss
    this.socket = socket
  }

  disconnect(): void {
    const { socket } = this
    this.socket = undefined
    this.isOpen = false
    if (!socket) return
    // The old socket may still emit events, which must not change the state of the next one.
    Object.assign(socket, { onopen: null, onmessage: null, onclose: null, onerror: null })
    socket.close()
  }

  private reportOpening(): void {
    this.isOpen = true
    this.settings.onOpen()
  }

  private reportLoss(): void {
    this.disconnect()
    this.settings.onLost()
  }

  /** Each response has the action "echo", and says in `method` what it responds to. */
  private reportResponse({ data: text }: MessageEvent): void {
    const { action, method, data } = tryParseJson(text) ?? {}
    if (action !== 'echo' || isRefused(data)) return
    this.settings.onResponse()
    if (echoes.includes(method) && data) this.settings.onMessage(data)
  }

  sendAction(action: string, data: object): void {
    this.socket?.send(JSON.stringify({ action, data }))
  }
}
