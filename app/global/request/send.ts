import { toRaw } from 'vue'
import { coverTap } from '@/global/device/cover-tap'
import { t } from '@/global/language/language'
import { outdate, readFresh } from './changes'
import { $http2, headers, type HttpSettings } from './http2'
import { Cancelled, isRefused, type Reply } from './reply'
import { $modal } from '@/global/dialog/modal'

/*
 * What the member chose happens, once. It goes out when it's tapped, also when its screen closes. Busy is the action, not the
 * thing: a second tap on the same does nothing, everything else goes on, and what is done with one thing reaches the site in
 * the order of the taps.
 */

export interface SendOptions {
  method?: 'get' | 'post'
  /** False asks the site again, whatever is kept. */
  cache?: boolean
  /** Asked first; only "OK" goes on. */
  ask?: string
  /** What it is about, if not all of the screen. */
  on?: object
  /** Actions that share a name keep each other out, and the record shows it in a field of that name; false: nothing does. */
  busy?: string | false
  /** For a switch: a second tap is sent as well, after the first. */
  everyTap?: boolean
  /** Undoes an optimistic change when the site refuses or can't be reached. */
  undo?: () => void
  /** Shown when the site refuses without saying why, and when it can't be reached. */
  failText?: string
  /** Shown after a good reply in place of its own message; false: nothing is. */
  toast?: string | false
  /** Shown after one that has no message of its own. */
  doneText?: string
  /**
   * For what only reads; all else changes something. It waits for what the member has just done, so that the reply holds
   * it. Without an answer within half a minute it counts as lost.
   */
  isLoad?: boolean
  /** For a change that the site may answer with nothing. */
  isSilent?: boolean
  /** The field that a good reply must have, where it's all about that one. */
  needs?: string
  /** A load that waits for nothing: whoever asks reads again in place, as `Loader` does. */
  isEarly?: boolean
  /** For what the app asks every few seconds: it leaves the kept replies alone. */
  isPoll?: boolean
  /** Where a POST goes, if not to the site's own requests. */
  at?: HttpSettings['at']
  /** A refusal is said in a toast: several may come at once. */
  softly?: boolean
  /** Runs in place of the alert when the site can't be reached. */
  lost?: () => void
  /** For what the member did not start: writes to the console in place of an alert. */
  quiet?: boolean
  /** Takes over what the site has done, also when the screen that asked is gone, but not in another session. */
  keep?: (reply: Reply) => void
  /** True while the screen that asked isn't open: nothing is shown then and no reply handed back. */
  isClosed?: () => boolean
  /** Ends when one comes back to that screen: what it has read waits for that. */
  reopened?: () => Promise<unknown>
  /** Another way to the site than a plain request, such as an upload. */
  via?: (data?: any) => Promise<unknown>
}

/** What is on its way about each record, by the field that shows it. */
const underWay = new WeakMap<object, Record<string, Map<string | symbol, Promise<unknown>>>>()

/**
 * Runs one request the way every screen wants it: asks first if need be, keeps a second tap out, shows a refusal or a
 * lost connection. Answers the reply only when it is good, so a screen holds nothing but its success step. The reply's
 * own `message` is shown as a toast.
 */
export async function send<T = Reply>(api: string, data?: object, options: SendOptions = {}): Promise<T | undefined> {
  const { on, everyTap, busy = isChange(options) && '' } = options
  if (!on || busy === false) return run(api, data, options)

  const [name, flag] = [everyTap ? Symbol() : busy || api, busy || 'isProcessing']
  const flags = underWay.get(toRaw(on)) ?? {}
  underWay.set(toRaw(on), flags)
  const actions = (flags[flag] ??= new Map())
  if (actions.has(name)) return
  const show = () => Object.assign(on, { [flag]: actions.size > 0 })
  const sending = run<T>(api, data, options, [...actions.values()].at(-1))
  actions.set(name, sending)
  show()
  try {
    return await sending
  } finally {
    actions.delete(name)
    show()
  }
}

const isChange = ({ method, cache, isLoad, isPoll }: SendOptions) =>
  !isLoad && !isPoll && (method !== 'get' || cache === false)

/** `last` is what the member did before with the same thing: who accepts and then declines has declined. */
async function run<T>(
  api: string,
  data: object | undefined,
  options: SendOptions,
  last?: Promise<unknown>,
): Promise<T | undefined> {
  const { method = 'post', undo, failText = t('Can not load data from server') } = options
  const isClosed = options.isClosed ?? (() => false)
  const { token } = headers
  const fail = (text: string, tell = $modal.alert) => {
    undo?.()
    if (options.quiet) console.warn(api, text)
    else if (!isClosed()) void tell(text)
    else if (isChange(options) && token === headers.token) $modal.toast(`${t('Not done:')} ${text}`)
  }

  try {
    // The question ends with its screen. What was answered before goes out.
    if (options.ask && !(await $modal.ask(options.ask))) return
    if (isChange(options)) coverTap()
    else if (isClosed()) return
    const { via = () => $http2[method](api, data, options) } = options
    if (last) await last
    if (token !== headers.token) throw new Cancelled()
    const ask = () => via(data)
    const reply = (await (options.isLoad && !options.isEarly ? readFresh(ask) : ask())) as Reply
    if (isRefused(reply) || (options.needs && !reply?.[options.needs])) {
      // What the app was still showing is gone, or no longer for this member. What is only read again asks once.
      if (options.isLoad && !options.quiet) outdate()
      return void fail(reply?.error_message || reply?.message || failText, options.softly ? $modal.toast : undefined)
    }
    if (token === headers.token) options.keep?.(reply || {})
    if (options.isLoad && isClosed()) await options.reopened?.()
    if (isClosed()) return
    const { toast = !options.quiet && (reply?.message || options.doneText) } = options
    if (toast) $modal.toast(toast)
    // Whatever a good reply says, even nothing, lets the success step run.
    return (reply || {}) as T
  } catch (error) {
    if (error instanceof Cancelled) return void undo?.()
    if (options.lost && !isClosed()) options.lost()
    else fail(failText)
    if (!(error instanceof Error && 'status' in error)) console.error(error)
  }
}
