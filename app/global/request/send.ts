import { ignoreSecondTap } from '@/global/device/second-tap'
import { $modal } from '@/global/dialog/modal'
import { type English, type Sentence, t, withLabel } from '@/global/language/language'
import { changeDone, changeFailed, screenOutdated, markAllOutdated, loadAfterChanges } from './changes'
import { $http2, type HttpSettings, type RequestKind } from './http2'
import { Cancelled, HttpError, ifRefused, NotSent, Refusal, type Reply, Unanswered } from './reply'
import { takeTurn } from './turns'

/*
 * Carries out what the member has chosen, exactly once.
 *
 * An action begins at the tap and ends with the server's last response. It goes on if the member leaves the screen. Until it
 * has ended, a second tap that would send the same request is ignored.
 * Different actions on the same item reach the server in the order of the taps: whoever accepts an invitation and then
 * declines it has declined. `turns.ts` sees to that.
 *
 * All of this holds for what `send` runs, so an action of several steps must be a single `send`:
 * - `data` waits for what must be there first, such as a photo that is still being read.
 * - `request` makes several requests. They use `$http2`, because a `send` in there would wait for this one to end.
 * - Requests that only prepare the change are of the kind `load`: if one of them fails, nothing was sent.
 * - A step that can't be done throws a `Refusal`.
 *
 * A lint rule finds actions that begin only after an `await`.
 *
 *     const data = async () => {
 *       await waitForPicks()
 *       return { sText: this.text, sPhoto: this.photo }
 *     }
 *     const reply = await this.send('note/add', data)
 */

/** The data of a request, or a function that prepares it. */
export type Sent = object | (() => object | undefined | Promise<object | undefined>)

export interface SendOptions extends Pick<HttpSettings, 'kind' | 'replyNeeds'> {
  method?: 'get' | 'post'
  /** Sends something else than one plain request, for example an upload or several requests. */
  request?: (data?: any) => Promise<unknown>

  /**
   * The record that the action is about. For the `send` of a controller, it's the controller itself by default.
   */
  record?: object
  /**
   * The record's field that is true while the action is pending; `isProcessing` by default. Only actions with the same
   * field wait for each other. False: no field, and no waiting.
   */
  busyField?: string | false
  /**
   * Sends the request even if the same one is pending, because the member has entered the same text anew, or has
   * switched something back.
   */
  evenIfPending?: true

  /** A question to confirm the action. Only "OK" sends the request. */
  ask?: Sentence
  /** Shown in place of the response's own message. False: no message. */
  toast?: English | false | ((reply: Reply) => string)
  /** Shown if the server refuses without a reason, or if loading fails. */
  failText?: English
  /** Shows only `failText` after a refusal, and not the server's reason. */
  hidesReason?: boolean
  /** Shows a refusal in a toast and not in an alert, because several may come at once. */
  toastsRefusal?: boolean
  /** What is being sent, such as "Edit Event", for members who have left its screen when they read that no answer has come. */
  title?: English
  /**
   * Shows no failures, because the screen can do without the response or shows them in its own way. Requests of the kind
   * `background` never show any.
   */
  quiet?: boolean

  /** Runs after success, whatever screen is open by then. */
  onSuccess?: (reply: Reply) => void
  /** Rolls back an optimistic update. Called if the action fails, or if nobody knows whether it has. */
  undo?: () => void

  /** Whether the member has left the screen that sent this. Then only failed changes are still reported. */
  isClosed?: () => boolean
}

/** For `toast`: shows the response's own message. That's the default of `send`, but not of `toggle`, for example. */
export const SITE_MESSAGE = undefined

/** For changes that the server expects as a GET. */
export const changeByGet: SendOptions = { method: 'get', kind: 'change' }

/** What `send` was called with. Options that were left out have their defaults. */
interface Action extends SendOptions {
  api: string
  data?: Sent
  method: 'get' | 'post'
  kind: RequestKind
  busyField: string | false
  quiet: boolean
  isClosed: () => boolean
}

function createAction(api: string, data: Sent | undefined, options: SendOptions): Action {
  const { method = 'post', kind = method === 'get' ? 'load' : 'change' } = options
  return {
    ...options,
    api,
    data,
    method,
    kind,
    busyField: options.busyField ?? (kind === 'change' ? 'isProcessing' : false),
    quiet: !!options.quiet || kind === 'background',
    isClosed: options.isClosed ?? (() => false),
  }
}

/** All pending changes by the member, also those without a record. */
const pendingChanges = new Set<Promise<unknown>>()

/** Resolves when all changes by the member have ended. */
export const waitForPendingChanges = (): Promise<unknown> => Promise.all(pendingChanges)

/**
 * Sends a request in the way that every screen needs it: confirms it if `ask` is set, ignores a second tap, and shows
 * failures and the response's own `message`. Returns the response, or undefined if the request has failed, so the
 * caller needs no error handling. The member may have opened another screen by then.
 */
export function send<T = Reply>(api: string, data?: Sent, options: SendOptions = {}): Promise<T | undefined> {
  const action = createAction(api, data, options)
  const runAfter = (earlierActions: Promise<unknown>[]) => runAction<T>(action, earlierActions)
  // Ignores a second tap. Otherwise it calls `runAfter` at once, with the earlier actions on the same item.
  const sending = takeTurn(action, runAfter).catch(error => endFailedAction(action, error))
  if (action.kind === 'change') {
    pendingChanges.add(sending)
    void sending.then(() => pendingChanges.delete(sending))
  }
  return sending
}

/** Runs an action from the member's confirmation to the message about its success. It waits for `earlierActions`. */
async function runAction<T>(action: Action, earlierActions: Promise<unknown>[]): Promise<T | undefined> {
  const { data, kind, ask, busyField, isClosed } = action
  if (kind === 'background' && isClosed()) return
  const sent = typeof data === 'function' ? await data() : data
  if (ask) {
    // The member can't be asked once the screen has closed. If they have agreed before that, the request is sent.
    if (isClosed()) throw new Refusal()
    if (!(await $modal.ask(ask))) return
  }
  // The same button may now do the opposite, such as "Unlike", so the second tap of a double tap is ignored. Without a
  // `busyField`, as in a chat, quick taps are meant.
  if (kind === 'change' && busyField) ignoreSecondTap()
  if (earlierActions.length) await Promise.allSettled(earlierActions)
  // A successful response may be empty, but callers tell success by a truthy value.
  const reply = (await sendRequest(action, sent)) || {}
  reportSuccess(action, reply)
  return reply
}

function sendRequest(action: Action, data: object | undefined): Promise<any> {
  const { api, method, kind, replyNeeds } = action
  const { request = () => $http2[method](api, data, { kind, replyNeeds }) } = action
  // A load waits for pending changes, so that its response contains them.
  const response = kind === 'load' ? loadAfterChanges(() => request(data)) : request(data)
  if (!action.hidesReason) return response
  // Hides only the server's reason, and not that of a `data` function that has refused to go on.
  return response.catch(ifRefused(() => Promise.reject(new Refusal())))
}

function reportSuccess(action: Action, reply: Reply) {
  const { kind, record, onSuccess, isClosed } = action
  try {
    onSuccess?.(reply)
  } catch (error) {
    // Only logged, because the member must not think that the change has failed.
    console.error(error)
  }
  if (kind === 'change' && record) changeDone.emit(record)
  const hasLeft = isClosed()
  // The screen that is open by now may have loaded before this request was sent, for example because a photo was still
  // being read. So that screen is reloaded.
  if (kind === 'change' && hasLeft) screenOutdated.emit()
  const text = getSuccessText(action, reply)
  if (text && !hasLeft) $modal.toast(text)
}

function getSuccessText({ toast, quiet }: Action, reply: Reply): string | undefined {
  if (typeof toast === 'function') return toast(reply)
  if (toast) return t(toast)
  const hasNoMessage = toast === false || quiet
  return hasNoMessage ? undefined : reply.message
}

const NOT_SENT = 'This could not be sent. Please try again.'

/** Returns the message that tells the member about an error. `fallback` is used if the server gave no reason. */
export function getErrorMessage(error: unknown, fallback: English = NOT_SENT): string {
  if (error instanceof Unanswered) return t('No answer has come. This may have arrived already.')
  if (error instanceof NotSent) return t(NOT_SENT)
  return (error instanceof Refusal && error.message) || t(fallback)
}

/**
 * Reports a failed action, or one that may have failed, and rolls it back. This can reload the open screen. To be called after
 * `takeTurn`, which has set `isProcessing` to false, because a form isn't reloaded while it's being saved.
 */
function endFailedAction(action: Action, error: unknown): undefined {
  const { kind, record, quiet, undo } = action
  if (error instanceof Cancelled) return void undo?.()
  const isRefused = error instanceof Refusal
  // The app still showed something that was deleted, or that the member may no longer see, so all data counts as
  // outdated. But not after a quiet load: some run after each scroll, and would have everything reloaded each time.
  if (isRefused && kind === 'load' && !quiet) markAllOutdated()
  showFailure(action, error)
  undo?.()
  if (kind === 'change' && record) changeFailed.emit(record)
  if (error instanceof Unanswered) screenOutdated.emit()
  const isFaultOfApp = !isRefused && !(error instanceof HttpError)
  if (isFaultOfApp) console.error(error)
}

function showFailure({ api, kind, title, quiet, failText, toastsRefusal, isClosed }: Action, error: unknown) {
  const isChange = kind === 'change'
  const text = getErrorMessage(error, failText ?? (isChange ? NOT_SENT : 'Can not load data from server'))
  const hasLeft = isClosed()
  const isOfInterest = isChange || !hasLeft
  if (quiet || !isOfInterest) return console.warn(api, text)
  // An unknown outcome always needs an alert: a toast could be gone before the member sends the same again.
  if (error instanceof Unanswered) return void $modal.alert(hasLeft && title ? withLabel(title, text) : text)
  const message = hasLeft ? t('Not done: %s', text) : text
  if (toastsRefusal) $modal.toast(message)
  else void $modal.alert(message)
}
