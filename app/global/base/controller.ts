import { reactive, watch } from 'vue'
import type { Reply } from '@/global/request/reply'
import { type SendOptions, send } from '@/global/request/send'
import { onGone, whileOpen } from './while-open'

/**
 * State and behaviour of a screen. Every field is reactive from the constructor on, every method may be handed over by
 * reference, and a reply that arrives after the screen has closed changes nothing.
 */
export class Controller {
  /** True as long as another screen is open than the one that made this controller. */
  closed = false
  /** No way back leads there. */
  isGone = false
  /** The busy mark of `send`, unless the call names another. */
  isProcessing = false

  constructor() {
    const self = reactive(this) as this
    bindMethods(this, self, new.target.prototype)
    whileOpen(() => {
      self.closed = false
      return () => (self.closed = true)
    })
    onGone(() => (self.isGone = true))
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
    return send<T>(api, data, { on: this, isClosed: () => this.closed, reopened: this.reopened, ...options })
  }

  /** The same for what was entered. Answers whether the site has it, also where another screen is open by then. */
  async submit(api: string, data?: object, options: SendOptions = {}): Promise<boolean> {
    let isTaken = false
    const whenDone = (reply: Reply) => {
      isTaken = true
      options.whenDone?.(reply)
    }
    await this.send(api, data, { ...options, whenDone })
    return isTaken
  }

  private reopened(): Promise<void> {
    const isOver = () => this.isGone || !this.closed
    return new Promise(done => (isOver() ? done() : watch(isOver, () => done(), { once: true, flush: 'sync' })))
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
