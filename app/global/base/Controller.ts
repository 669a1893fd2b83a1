import { getCurrentScope, onScopeDispose, reactive } from 'vue'
import { createEvent } from '@/global/events'
import { type SendOptions, send } from '@/global/request/send'

/** Another screen takes the place of the open one. */
export const screenCloses = createEvent()

/** Runs once the screen is gone that is being built. What is made inside a tap belongs to the screen that is open. */
export function onClose(close: () => void): void {
  if (getCurrentScope()) onScopeDispose(close)
  else screenCloses.once(close)
}

/**
 * State and behaviour of a screen. Every field is reactive from the constructor on, every method may be handed over by
 * reference, and a reply that arrives after the screen has closed changes nothing.
 */
export class Controller {
  /** True once the screen that made this controller is gone. */
  closed = false
  /** The busy mark of `send`, unless the call names another. */
  isProcessing = false

  constructor() {
    const self = reactive(this) as this
    bindMethods(this, self, new.target.prototype)
    onClose(() => (self.closed = true))
    return self
  }

  /**
   * Sends a request with everything that goes with it: busy flag, question, refusal and lost connection.
   *
   *     const reply = await this.send('friend/confirm', { iUserId }, { ask: 'Accept this request?' })
   *     if (reply) this.isConfirmed = true
   *
   * Answers the reply, or nothing when the step that follows must not run.
   */
  async send<T = any>(api: string, data?: object, options: SendOptions = {}): Promise<T | undefined> {
    return send<T>(api, data, { on: this, isClosed: () => this.closed, ...options })
  }
}

function bindMethods(target: object, self: object, prototype: object) {
  for (let proto = prototype; proto !== Object.prototype; proto = Object.getPrototypeOf(proto)) {
    for (const [name, { value }] of Object.entries(Object.getOwnPropertyDescriptors(proto))) {
      if (name === 'constructor' || typeof value !== 'function' || Object.hasOwn(target, name)) continue
      Object.defineProperty(target, name, { value: value.bind(self), writable: true, configurable: true })
    }
  }
}
