import { t } from '@/global/language/language'
import { listedChange, noteLoss, tick } from './changes'
import { $http2, headers, type HttpSettings } from './http2'
import { Cancelled, isRefused, type Reply } from './reply'
import { $modal } from '@/global/dialog/modal'

export interface SendOptions {
  method?: 'get' | 'post'
  /** False asks the site again, whatever is kept. */
  cache?: boolean
  /** Asked first; only "OK" goes on. */
  ask?: string
  /** The record that carries the busy flag: a second call waits for nothing, it is dropped. */
  on?: object
  /** Name of the busy flag on that record; false: several may run at once. */
  busy?: string | false
  /** Undoes an optimistic change when the site refuses or can't be reached. */
  undo?: () => void
  /** Shown when the site refuses without saying why, and when it can't be reached. */
  failText?: string
  /** Shown after a good reply in place of its own message; false: nothing is. */
  toast?: string | false
  /** Shown after one that has no message of its own. */
  doneText?: string
  /** For what only reads: without an answer within half a minute it counts as lost. */
  isLoad?: boolean
  /** For a change that the site may answer with nothing. */
  isSilent?: boolean
  /** The field that a good reply must have, where it's all about that one. */
  needs?: string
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
  /** Lists show what it changes: those that are opened while it's on its way ask again after the answer. */
  isListed?: boolean
  /** True once the screen that asked is gone: nothing is shown then and no reply handed back. */
  isClosed?: () => boolean
  /** Another way to the site than a plain request, such as an upload. */
  via?: (data?: any) => Promise<unknown>
}

/**
 * Runs one request the way every screen wants it: asks first if need be, keeps a second tap out, shows a refusal or a
 * lost connection. Answers the reply only when it is good, so a screen holds nothing but its success step. The reply's
 * own `message` is shown as a toast.
 */
export async function send<T = Reply>(api: string, data?: object, options: SendOptions = {}): Promise<T | undefined> {
  const { method = 'post', busy = 'isProcessing', undo, failText = t('Can not load data from server') } = options
  const flags = options.on as Record<string, unknown> | undefined
  const isClosed = options.isClosed ?? (() => false)
  const fail = (text: string, tell = $modal.alert) => {
    undo?.()
    if (options.quiet) console.warn(api, text)
    else if (!isClosed()) void tell(text)
  }

  if (flags && busy) {
    if (flags[busy]) return
    flags[busy] = true
  }
  try {
    if (options.ask && !(await $modal.ask(options.ask))) return
    if (isClosed()) return
    const { via = () => $http2[method](api, data, options) } = options
    const { token } = headers
    const sent = tick()
    const reply = (await via(data)) as Reply
    if (isRefused(reply) || (options.needs && !reply?.[options.needs])) {
      if (options.isLoad) noteLoss()
      return void fail(reply?.error_message || reply?.message || failText, options.softly ? $modal.toast : undefined)
    }
    if (token === headers.token) {
      options.keep?.(reply || {})
      if (options.isListed) listedChange.emit(sent)
    }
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
  } finally {
    if (flags && busy) flags[busy] = false
  }
}
