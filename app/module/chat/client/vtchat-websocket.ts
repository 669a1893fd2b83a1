import { markRaw, onScopeDispose } from 'vue'
import { BaseController } from '@/global/base/base-controller'
import { parse } from '@/global/request/reply'

const RETRY_EVERY = 5000
const echoes = ['sendMessageAsTextRes', 'sendMessageWithFilesRes']

interface Settings {
  getAddress: () => string
  /** Runs at each opening, before anything else may be sent. */
  opened: () => void
  lost: () => void
  /** A message has reached the server, the member's own ones included. */
  echoed: (message: Record<string, any>) => void
}

/** The connection to the chat server. Once opened it's restored by itself, as long as the session lasts. */
export class VtchatWebsocket extends BaseController {
  isOpen = false
  private socket?: WebSocket
  private timer?: ReturnType<typeof setInterval>

  constructor(private readonly settings: Settings) {
    super()
    onScopeDispose(() => {
      clearInterval(this.timer)
      this.disconnect()
    })
  }

  /** Tries once every `RETRY_EVERY` milliseconds. An attempt that takes longer is given up. */
  tryConnect(): void {
    this.timer ??= setInterval(this.reconnect, RETRY_EVERY)
  }

  private reconnect(): void {
    this.disconnect()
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

  private disconnect(): void {
    const { socket } = this
    this.socket = undefined
    this.isOpen = false
    socket?.close()
  }

  private open(): void {
    clearInterval(this.timer)
    this.timer = undefined
    this.isOpen = true
    this.settings.opened()
  }

  /** Also for a connection that only seems open, as after a change of networks. */
  lose(): void {
    this.disconnect()
    this.settings.lost()
    this.tryConnect()
  }

  private read({ data: text }: MessageEvent): void {
    const { action, method, data } = parse(text) ?? {}
    if (action === 'echo' && echoes.includes(method) && data) this.settings.echoed(data)
  }

  write(action: string, data: object): void {
    this.socket?.send(JSON.stringify({ action, data }))
  }
}
