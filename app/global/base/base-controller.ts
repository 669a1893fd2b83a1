import { reactive } from 'vue'
import { type Action, openSheet } from '@/global/dialog/overlay'
import { goBack, goToPage } from '@/global/navigation/navigation'
import { headers } from '@/global/request/http2'
import { Cancelled, Refusal } from '@/global/request/reply'
import { type SendOptions, send, type Sent } from '@/global/request/send'
import { onGone, whileOpen } from '@/global/visit/while-open'

/**
 * State and behaviour of a screen. Every field is reactive from the constructor on, and every method may be handed over
 * by reference, as in `@click="vm.save"`.
 */
export class BaseController {
  /** Another screen is open. The member may still come back to this one. */
  closed = true
  /** No way back leads to the screen any more. */
  isGone = false
  /** An action is on its way to the site, unless its `busy` names another field. */
  isProcessing = false
  private readonly openedIn = headers.token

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
   * Answers the reply once the site has done it. The member may have left the screen by then: `goBack`, `goToPage` and
   * `openSheet` do nothing then. Several steps are one action, too: `send.ts` tells how.
   */
  async send<T = any>(api: string, data?: Sent, options: SendOptions = {}): Promise<T | undefined> {
    // Whatever it was waiting for, it doesn't act in the name of the next member.
    if (this.isGone && this.openedIn !== headers.token) return
    return send<T>(api, data, { on: this, isClosed: () => this.closed, ...options })
  }

  /** Ends an action that can't go on, as the screen shows. Who has left it reads that it isn't done. */
  protected stop(): never {
    throw this.closed ? new Refusal() : new Cancelled()
  }

  // None of these does anything once another screen is open: a late answer must not take the member off that one.
  goBack(): void {
    if (!this.closed) void goBack()
  }
  goToPage(address: string): void {
    if (!this.closed) goToPage(address)
  }
  /** A method, so that tests can choose in place of the member. */
  async openSheet(actions: Action[]): Promise<void> {
    if (!this.closed) await openSheet(actions)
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
