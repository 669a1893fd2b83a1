import { markRaw, onScopeDispose } from 'vue'
import { Controller } from '@/global/base/controller'
import { parse } from '@/global/request/reply'

const PERIOD = 5000
const echoes = ['sendMessageAsTextRes', 'sendMessageWithFilesRes']

interface Settings {
  getAddress: () => string
  /** Runs at each opening, before anything else may be sent. */
  opened: () => void
  lost: () => void
  /** A message has reached the server, the member's own ones included. */
  echoed: (message: Record<string, any>) => void
}

/** The line to the chat server. Once it has been asked for it comes back by itself, as long as the session lasts. */
export class VtchatWebsocket extends Controller {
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

  /** The first attempt comes with the first turn of the timer. One that takes longer than a turn is given up. */
  tryConnect(): void {
    this.timer ??= setInterval(this.reconnect, PERIOD)
  }

  private reconnect(): void {
    this.disconnect()
    const socket = (this.socket = markRaw(new WebSocket(this.settings.getAddress())))
    /** What an earlier one still has to say must not touch the one that has taken its place. */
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

  /** Also for a line that only looks open, as after a change of networks. */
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
