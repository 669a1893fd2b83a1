import { reactive } from 'vue'
import { type Action, openSheet } from '@/global/dialog/overlay'
import { goBack, goToPage } from '@/global/navigation/navigation'
import { Cancelled, Refusal } from '@/global/request/reply'
import { type SendOptions, send, type Sent } from '@/global/request/send'
import { onDestroyed, whileScreenOpen } from '@/global/visit/while-open'

/**
 * The base class for the state and behaviour of a screen. All fields are reactive, also in the constructor, and all
 * methods are bound, so they can be passed by reference, as in `@click="vm.save"`.
 */
export class BaseController {
  /** True while another screen is open. The member may still come back to this one. */
  closed = true
  /** True once the screen was removed, so the member can't go back to it. */
  isGone = false
  /** True while an action is being sent, unless its option `busyField` names another field. */
  isProcessing = false

  constructor() {
    const self = reactive(this) as this
    bindMethods(this, self, new.target.prototype)
    // This runs at once, unless the member has left the screen before it was ready.
    whileScreenOpen(() => {
      self.closed = false
      return () => (self.closed = true)
    })
    onDestroyed(() => (self.isGone = true))
    return self
  }

  /**
   * Sends a request for an action of the member. Also sets `isProcessing`, asks for confirmation first if `ask` is given,
   * and shows an alert if the request fails.
   *
   *     const reply = await this.send('friend/confirm', { iUserId }, { ask: 'Accept this request?' })
   *     if (reply) this.isConfirmed = true
   *
   * Returns the response, or undefined if the action failed. If the member has left the screen by then, `goBack`,
   * `goToPage` and `openSheet` do nothing. `send.ts` explains how to send an action that takes several requests.
   */
  send<T = any>(api: string, data?: Sent, options: SendOptions = {}): Promise<T | undefined> {
    return send<T>(api, data, { record: this, isClosed: () => this.closed, ...options })
  }

  /** Cancels an action that can't be completed. If the member has left the screen, an alert says that it wasn't done. */
  protected cancelAction(): never {
    // `send` shows an alert for a `Refusal`, but not for a `Cancelled`.
    throw this.closed ? new Refusal() : new Cancelled()
  }

  // `goBack`, `goToPage` and `openSheet` do nothing while another screen is open: a late response must not disturb it.
  goBack(): void {
    if (!this.closed) void goBack()
  }
  goToPage(address: string): void {
    if (!this.closed) goToPage(address)
  }
  /** Tests replace this method to choose an action. */
  async openSheet(actions: Action[]): Promise<void> {
    if (!this.closed) await openSheet(actions)
  }
}

/** Gives `target` its own copy of each method of its class and parent classes, bound to `self`. */
function bindMethods(target: object, self: object, prototype: object) {
  if (prototype === Object.prototype) return
  // The parent class comes first, so that the methods of this class replace those that they override.
  bindMethods(target, self, Object.getPrototypeOf(prototype))
  for (const [name, { value }] of Object.entries(Object.getOwnPropertyDescriptors(prototype))) {
    const isMethod = typeof value === 'function' && name !== 'constructor'
    if (isMethod) Object.defineProperty(target, name, { value: value.bind(self), writable: true, configurable: true })
  }
}
