import { toRaw } from 'vue'
import { ignoreSecondTap } from '@/global/device/second-tap'
import { $modal } from '@/global/dialog/modal'
import { type English, type Sentence, t } from '@/global/language/language'
import { changeDone, changeFailed, screenOutdated, markAllOutdated, loadFresh } from './changes'
import { $http2, type HttpSettings, ensureSameSession } from './http2'
import { Cancelled, HttpError, ifRefused, NotSent, Refusal, type Reply, Unanswered } from './reply'

/*
 * Carries out what the member has chosen, exactly once.
 *
 * An action begins at the tap and ends with the server's last response. It goes on if the member leaves the screen, but
 * not if somebody else signs in. Until it has ended, a second tap that would send the same request is ignored.
 * Different actions on the same item reach the server in the order of the taps: whoever accepts an invitation and then
 * declines it has declined.
 *
 * All of this holds for what `send` runs, so an action of several steps must be a single `send`:
 * - `data` waits for what must be there first, such as a photo that is still being read.
 * - `request` makes several requests with `$http2`, because another `send` would wait for this one.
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
  /**
   * Shows no failures, because the screen can do without the response or shows them in its own way. A `poll` never
   * shows any.
   */
  quiet?: boolean

  /** Runs after success, whatever screen is open by then, but not in another session. */
  onSuccess?: (reply: Reply) => void
  /** Rolls back an optimistic update. Called if the action fails, or if nobody knows whether it has. */
  undo?: () => void

  /** Whether the member has left the screen that sent this. Then only failed changes are still reported. */
  isClosed?: () => boolean
}

/** For `toast`: shows the response's own message, also where the default is to show none. */
export const SITE_MESSAGE = undefined

/** For changes that the server expects as a GET. */
export const changeByGet: SendOptions = { method: 'get', kind: 'change' }

const getKind = ({ method, kind }: SendOptions) => kind ?? (method === 'get' ? 'load' : 'change')
const isLoad = (options: SendOptions) => getKind(options) === 'load'
const isChange = (options: SendOptions) => getKind(options) === 'change'
const isQuiet = (options: SendOptions) => options.quiet || getKind(options) === 'poll'

/*
 * Two rules for actions that begin while others are pending:
 * - An action waits for earlier ones on the same item, and for those whose data has the same ids. But it doesn't wait
 *   for actions that mark the item as busy in another field: see the option `busyField`.
 * - A tap is ignored if the same request is pending, unless another one with the same ids was tapped after that. So a
 *   member who turns something on, off and on again sends three requests.
 */

interface Action {
  record: object
  itemKey: unknown
  /** The ids in its data, such as "iEventId,7". Empty if it has none, or if `data` is a function. */
  ids: string
  busyField: string
  /** The request as far as it's known at the tap. */
  json: string
}
/** The pending actions that have a record, each with the promise that `sendInTurn` awaits. */
const pendingActions = new Map<Action, Promise<unknown>>()

/** Finds the pending actions for which this one has to wait. */
const findRelatedActions = ({ itemKey, ids, busyField }: Action) =>
  [...pendingActions.keys()].filter(other => {
    const hasSameIds = ids !== '' && other.ids === ids
    return other.busyField === busyField && (other.itemKey === itemKey || hasSameIds)
  })

/**
 * Returns a key for the item that a record stands for, because an item can be shown in several places, each time with
 * another record. The key is the `editedItemKey` of a form, or the item's type and id, or else the record itself.
 */
export function getItemKey(record: any): unknown {
  if (record.editedItemKey) return record.editedItemKey
  const isItem = record.getType?.() && record.getId()
  return isItem ? record.cacheKey() : toRaw(record)
}

/** Returns the ids in a request's data as a text, because an id from an address is "7" and not 7. */
const joinIdFields = (data: Sent = {}): string =>
  String(Object.entries(data).filter(([name, id]) => /id$/i.test(name) && id))

/** All pending changes by the member, also those without a record. */
const pendingChanges = new Set<Promise<unknown>>()

/** Resolves when all changes by the member have ended, or after ten seconds. */
export const waitForPendingChanges = (): Promise<unknown> =>
  Promise.race([Promise.all(pendingChanges), new Promise(done => setTimeout(done, 10_000))])

/**
 * Sends a request in the way that every screen needs it: confirms it if `ask` is set, ignores a second tap, and shows
 * failures and the response's own `message`. Returns the response, or undefined if the request has failed, so the
 * caller needs no error handling. The member may have opened another screen by then.
 */
export function send<T = Reply>(api: string, data?: Sent, options: SendOptions = {}): Promise<T | undefined> {
  const sending = sendInTurn<T>(api, data, options).catch(error => reportFailure(api, options, error))
  if (isChange(options)) {
    pendingChanges.add(sending)
    void sending.then(() => pendingChanges.delete(sending))
  }
  return sending
}

async function sendInTurn<T>(api: string, data: Sent | undefined, options: SendOptions): Promise<T | undefined> {
  const { record, busyField = isChange(options) ? 'isProcessing' : false } = options
  if (!record || !busyField) return runAction(api, data, options)

  const action: Action = {
    record: toRaw(record),
    itemKey: getItemKey(record),
    ids: joinIdFields(data),
    busyField,
    json: JSON.stringify([api, data]),
  }
  const isOnRecord = (other: Action) => other.record === action.record

  const earlierActions = findRelatedActions(action)
  const lastWithSameIds = earlierActions.findLast(other => isOnRecord(other) && other.ids === action.ids)
  const isSecondTap = lastWithSameIds?.json === action.json
  if (isSecondTap && !options.evenIfPending) return

  const earlierRequests = earlierActions.map(other => pendingActions.get(other))
  const sending = runAction<T>(api, data, options, earlierRequests)
  const updateBusyField = () => {
    const isBusy = findRelatedActions(action).some(isOnRecord)
    Object.assign(record, { [busyField]: isBusy })
  }
  pendingActions.set(action, sending)
  updateBusyField()
  try {
    return await sending
  } finally {
    pendingActions.delete(action)
    updateBusyField()
  }
}

/** Runs an action from the member's confirmation to the message about its success. It waits for `earlierRequests`. */
async function runAction<T>(
  api: string,
  data: Sent | undefined,
  options: SendOptions,
  earlierRequests: unknown[] = [],
): Promise<T | undefined> {
  const { ask, isClosed = () => false } = options
  // A poll isn't sent once its screen has closed. Unlike other requests, it may go on in the next session.
  const isPoll = getKind(options) === 'poll'
  if (isPoll && isClosed()) return
  const sent = typeof data === 'function' ? await ensureSameSession(data()) : data
  if (ask) {
    // The member can't be asked once the screen has closed. If they have agreed before that, the request is sent.
    if (isClosed()) throw new Refusal()
    if (!(await $modal.ask(ask))) return
  }
  // Where actions don't wait for each other, as in a chat, the member may tap again quickly.
  if (isChange(options) && options.busyField !== false) ignoreSecondTap()
  if (earlierRequests.length) await ensureSameSession(Promise.allSettled(earlierRequests))
  const response = sendRequest(api, sent, options)
  // A successful response may be empty, but callers tell success by a truthy value.
  const reply = (await (isPoll ? response : ensureSameSession(response))) || {}
  reportSuccess(options, reply)
  return reply
}

function reportSuccess(options: SendOptions, reply: Reply) {
  const { record, onSuccess, isClosed } = options
  try {
    onSuccess?.(reply)
  } catch (error) {
    // Only logged, because the member must not think that the change has failed.
    console.error(error)
  }
  if (isChange(options) && record) changeDone.emit(record)
  const hasLeft = !!isClosed?.()
  // The screen that is open by now may have loaded before this request was sent, for example because a photo was still
  // being read. So that screen is reloaded.
  if (isChange(options) && hasLeft) screenOutdated.emit()
  const text = getSuccessText(options, reply)
  if (text && !hasLeft) $modal.toast(text)
}

function getSuccessText(options: SendOptions, reply: Reply): string | undefined {
  const { toast } = options
  if (typeof toast === 'function') return toast(reply)
  if (toast) return t(toast)
  const hasNoMessage = toast === false || isQuiet(options)
  return hasNoMessage ? undefined : reply.message
}

function sendRequest(api: string, data: object | undefined, options: SendOptions): Promise<any> {
  const { method = 'post', request = () => $http2[method](api, data, options) } = options
  const response = isLoad(options) ? loadFresh(() => request(data)) : request(data)
  if (!options.hidesReason) return response
  // Hides only the server's reason, and not that of a `data` function that has refused to go on.
  return response.catch(ifRefused(() => Promise.reject(new Refusal())))
}

const NOT_SENT = 'This could not be sent. Please try again.'

/** Returns the message that tells the member about an error. `fallback` is used if the server gave no reason. */
export function getErrorMessage(error: unknown, fallback: English = NOT_SENT): string {
  if (error instanceof Unanswered) return t('No answer has come. This may have arrived already.')
  if (error instanceof NotSent) return t(NOT_SENT)
  return (error instanceof Refusal && error.message) || t(fallback)
}

/**
 * Reports a failed action, or one that may have failed, and rolls it back. To be called once `isProcessing` is false
 * again, because the events below reload the screen, and a form that is still being sent would ignore them.
 */
function reportFailure(api: string, options: SendOptions, error: unknown): undefined {
  const { undo, record } = options
  if (error instanceof Cancelled) return void undo?.()
  const isRefused = error instanceof Refusal
  // The app still showed something that was deleted, or that the member may no longer see, so all data counts as
  // outdated. Quiet loads don't lead to this: some run after each scroll, and would have everything reloaded each time.
  if (isRefused && isLoad(options) && !isQuiet(options)) markAllOutdated()
  showFailure(api, options, error)
  undo?.()
  if (isChange(options) && record) changeFailed.emit(record)
  if (error instanceof Unanswered) screenOutdated.emit()
  const isFaultOfApp = !isRefused && !(error instanceof HttpError) && !(error instanceof NotSent)
  if (isFaultOfApp) console.error(error)
}

function showFailure(api: string, options: SendOptions, error: unknown) {
  const defaultText = isChange(options) ? NOT_SENT : 'Can not load data from server'
  const text = getErrorMessage(error, options.failText ?? defaultText)
  const hasLeft = !!options.isClosed?.()
  const isOfInterest = isChange(options) || !hasLeft
  if (isQuiet(options) || !isOfInterest) return console.warn(api, text)
  // An unknown outcome always needs an alert: a toast could be gone before the member sends the same again.
  if (error instanceof Unanswered) return void $modal.alert(text)
  const message = hasLeft ? t('Not done: %s', text) : text
  if (options.toastsRefusal) $modal.toast(message)
  else void $modal.alert(message)
}
