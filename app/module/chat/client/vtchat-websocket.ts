import { markRaw, onScopeDispose } from 'vue'
import { BaseController } from '@/global/base/base-controller'
import { isRefused, parse } from '@/global/request/reply'

const echoes = ['sendMessageAsTextRes', 'sendMessageWithFilesRes']

interface Settings {
  getAddress: () => string
  /** Runs at each opening, before anything else may be sent. */
  opened: () => void
  /** The server has answered: it knows the member. */
  heard: () => void
  lost: () => void
  /** A message has reached the server, the member's own ones included. */
  echoed: (message: Record<string, any>) => void
}

/** The connection to the chat server. */
export class VtchatWebsocket extends BaseController {
  isOpen = false
  private socket?: WebSocket

  constructor(private readonly settings: Settings) {
    super()
    onScopeDispose(this.disconnect)
  }

  connect(): void {
    const socket = (this.socket = markRaw(new WebSocket(this.settings.getAddress())))
    /** Events of an earlier socket must not change anything for the new one. */
    const ifCurrent =
      <E>(run: (event: E) => void) =>
      (event: E) => {
        if (this.socket === socket) run(event)
      }
    socket.onopen = ifCurrent(this.open)
    socket.onmessage = ifCurrent(this.read)
    socket.onclose = socket.onerror = ifCurrent(this.lose)
  }

  disconnect(): void {
    const { socket } = this
    this.socket = undefined
    this.isOpen = false
    socket?.close()
  }

  private open(): void {
    this.isOpen = true
    this.settings.opened()
  }

  private lose(): void {
    this.disconnect()
    this.settings.lost()
  }

  private read({ data: text }: MessageEvent): void {
    const { action, method, data } = parse(text) ?? {}
    if (action !== 'echo' || isRefused(data)) return
    this.settings.heard()
    if (echoes.includes(method) && data) this.settings.echoed(data)
  }

  write(action: string, data: object): void {
    this.socket?.send(JSON.stringify({ action, data }))
  }
}
