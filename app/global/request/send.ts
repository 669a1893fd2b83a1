import { toRaw } from 'vue'
import { coverTap } from '@/global/device/cover-tap'
import { $modal } from '@/global/dialog/modal'
import { type English, type Sentence, t } from '@/global/language/language'
import { changeDone, changeFailed, screenOutdated, markAllOutdated, readFresh } from './changes'
import { $http2, type HttpSettings, inSession } from './http2'
import { Cancelled, HttpError, ifRefused, NotSent, Refusal, type Reply, Unanswered } from './reply'

/*
 * What the member chose happens, once.
 *
 * An action begins at the tap and ends with the site's last answer, even if the member leaves the screen right after,
 * but never in the session of another. Until then a second tap that would only send the same again does nothing, but all
 * others work. What the member does with the same thing reaches the site in the order of their taps: whoever accepts an
 * invitation and then declines it has declined.
 *
 * All of this holds for what `send` runs. An action of several steps is therefore one `send`, too: what has to be there
 * first, such as a photo that is still being read, is waited for in `data`, and several requests stand in `via`, with
 * `$http2`: another `send` would wait for this one. Those that only prepare the change are of the kind `load`: if one
 * fails, nothing was sent. A step that can't be done throws a `Refusal`. A lint rule finds what begins only after an
 * `await`.
 *
 *     const data = async () => {
 *       await waitForPicks()
 *       return { sText: this.text, sPhoto: this.photo }
 *     }
 *     const reply = await this.send('note/add', data)
 */

/** What is sent, or the steps that lead to it. */
export type Sent = object | (() => object | undefined | Promise<object | undefined>)

export interface SendOptions extends Pick<HttpSettings, 'kind' | 'needs'> {
  method?: 'get' | 'post'
  /** Another way to the site than a plain request, such as an upload, or several requests. */
  via?: (data?: any) => Promise<unknown>

  /** The record that the action is about. A controller is about itself unless told otherwise. */
  on?: object
  /**
   * The record's field that is true meanwhile, if not `isProcessing`. Only actions with the same one wait for each other.
   * False: no field, and no waiting.
   */
  busy?: string | false
  /** It's sent although the same is on its way: the member has entered it anew, or turned it back. */
  anew?: true

  /** A question to the member before the request goes out; only "OK" sends it. */
  ask?: Sentence
  /** In place of the reply's own message. False: nothing is said. */
  toast?: English | false | ((reply: Reply) => string)
  /** For when the site refuses without saying why, or what was to be read didn't come. */
  failText?: English
  /** Where the site refuses, the member reads only `failText`, and not its reason. */
  hidesReason?: boolean
  /** A refusal shows as a toast and not as an alert: several may come at once. */
  toastsRefusal?: boolean
  /** A failure isn't told: the screen does without, or shows it in its own way. A `poll` needs no such word. */
  quiet?: boolean

  /** Runs once the site has done it, whatever screen is open by then, but not in another session. */
  whenDone?: (reply: Reply) => void
  /** Takes back what the screen already shows, if that isn't done, or nobody knows. */
  undo?: () => void

  /** True while another screen is open than the one that asked: then nothing is shown. */
  isClosed?: () => boolean
}

/** For `toast`: shows the reply's own message, also where the default is to show none. */
export const SITE_MESSAGE = undefined

/** For the changes that the site wants as a GET. */
export const changeByGet: SendOptions = { method: 'get', kind: 'change' }

const getKind = ({ method, kind = method === 'get' ? 'load' : 'change' }: SendOptions) => kind
const isLoad = (options: SendOptions) => getKind(options) === 'load'
const isChange = (options: SendOptions) => getKind(options) === 'change'
const isQuiet = (options: SendOptions) => options.quiet || getKind(options) === 'poll'

interface Action {
  record: object
  /** What it's about. */
  things: unknown[]
  field: string
  /** What it sends, as far as that is known at the tap. */
  sent: string
  ids: string
  sending: Promise<unknown>
}
/** What is on its way about some record. */
const underWay = new Set<Action>()

/**
 * The same thing may stand in several places, each with a record of its own. Without a type and an id it's only itself,
 * unless it's a form, which names what it `changes`.
 */
export const getItemKey = (record: any): unknown =>
  record.changes ?? (record.getType?.() && record.getId() ? record.cacheKey() : toRaw(record))

/** The site knows what an action is about by the ids in it. Those out of an address are texts. */
const getIds = (data: Sent = {}): string => String(Object.entries(data).filter(([name, id]) => /id$/i.test(name) && id))

/** The member's actions that haven't ended yet. */
const chosen = new Set<Promise<unknown>>()
const LONGEST_WAIT = 10_000

/** Ends once the site has all that the member has chosen, or has had its time for that. */
export const waitUntilSent = (): Promise<unknown> =>
  Promise.race([Promise.all(chosen), new Promise(done => setTimeout(done, LONGEST_WAIT))])

/**
 * Runs one request the way every screen wants it: asks first if need be, ignores a second tap, shows a refusal or a
 * lost connection. Answers the reply only when it is good, so a screen holds nothing but its success step: also if
 * another one is open by then. The reply's own `message` is shown as a toast.
 */
export function send<T = Reply>(api: string, data?: Sent, options: SendOptions = {}): Promise<T | undefined> {
  const sending = sendInTurn<T>(api, data, options).catch(error => fail(api, options, error))
  if (isChange(options)) {
    chosen.add(sending)
    void sending.then(() => chosen.delete(sending))
  }
  return sending
}

async function sendInTurn<T>(api: string, data: Sent | undefined, options: SendOptions): Promise<T | undefined> {
  const { on: record, busy: field = isChange(options) && 'isProcessing' } = options
  if (!record || !field) return perform(api, data, options)

  const thing = getItemKey(record)
  const ids = getIds(data)
  const things = [thing, ids || thing]
  const sent = JSON.stringify([api, data])
  const isSame = (thing: unknown) => things.includes(thing)
  const getOthers = () => [...underWay].filter(other => other.field === field && other.things.some(isSame))
  const isHere = (other: Action) => other.record === toRaw(record)
  const before = getOthers()
  // Whoever has chosen something else meanwhile means it: on, off, and on again.
  if (!options.anew && before.findLast(other => isHere(other) && other.ids === ids)?.sent === sent) return
  const sending = perform<T>(
    api,
    data,
    options,
    before.map(({ sending }) => sending),
  )
  const action = { record: toRaw(record), things, field, sent, ids, sending }
  const showBusy = () => Object.assign(record, { [field]: getOthers().some(isHere) })
  underWay.add(action)
  showBusy()
  try {
    return await sending
  } finally {
    underWay.delete(action)
    showBusy()
  }
}

/** `before` is what the member has done with the same thing: it goes first. */
async function perform<T>(
  api: string,
  data: Sent | undefined,
  options: SendOptions,
  before: Promise<unknown>[] = [],
): Promise<T | undefined> {
  // What the app asks by itself ends with its screen, but may outlast a session.
  const isPoll = getKind(options) === 'poll'
  if (isPoll && options.isClosed?.()) return
  const sent = typeof data === 'function' ? await inSession(data()) : data
  // The question ends with its screen. What was answered before goes out.
  if (options.ask && options.isClosed?.()) throw new Refusal()
  if (options.ask && !(await $modal.ask(options.ask))) return
  if (isChange(options) && options.busy !== false) coverTap()
  if (before.length) await inSession(Promise.allSettled(before))
  const answer = request(api, sent, options)
  // Whatever a good reply says, even nothing, lets the success step run.
  const reply = (await (isPoll ? answer : inSession(answer))) || {}
  finish(() => options.whenDone?.(reply))
  if (isChange(options) && options.on) changeDone.emit(options.on)
  // It may have begun only after the open screen was read: a photo takes a moment to be there.
  if (isChange(options) && options.isClosed?.()) screenOutdated.emit()
  const { toast } = options
  const text =
    typeof toast === 'function' ? toast(reply) : toast ? t(toast) : (toast ?? (!isQuiet(options) && reply.message))
  if (text && !options.isClosed?.()) $modal.toast(text)
  return reply as T
}

/** Whatever goes wrong after the site has done it, the member must not take it for undone. */
function finish(step: () => void) {
  try {
    step()
  } catch (error) {
    console.error(error)
  }
}

const hideReason = ifRefused(() => {
  throw new Refusal()
})

function request(api: string, data: object | undefined, options: SendOptions): Promise<any> {
  const { method = 'post', via = () => $http2[method](api, data, options) } = options
  const ask = () => (options.hidesReason ? via(data).catch(hideReason) : via(data))
  return isLoad(options) ? readFresh(ask) : ask()
}

const NOT_SENT = 'This could not be sent. Please try again.'

/** What the member reads about anything that has failed. `text` is for when the site has given no reason. */
export function getErrorMessage(error: unknown, text: English = NOT_SENT): string {
  if (error instanceof Unanswered) return t('No answer has come. This may have arrived already.')
  if (error instanceof NotSent) return t(NOT_SENT)
  return (error instanceof Refusal && error.message) || t(text)
}

/** Tells the member that it isn't done, or that nobody knows. The action has ended by now: its form can be read again. */
function fail(api: string, options: SendOptions, error: unknown): undefined {
  const { undo, isClosed } = options
  if (error instanceof Cancelled) return void undo?.()
  const quiet = isQuiet(options)
  const hasLeft = !!isClosed?.()
  const isRefused = error instanceof Refusal
  const mayHaveArrived = error instanceof Unanswered
  // What the app was still showing is gone, or no longer for this member. What is read again by itself asks only once.
  if (isRefused && isLoad(options) && !quiet) markAllOutdated()
  const text = getErrorMessage(
    error,
    options.failText ?? (isChange(options) ? undefined : 'Can not load data from server'),
  )
  // What may have arrived waits in its place: a toast is gone before the member sends it again.
  const tell = options.toastsRefusal && !mayHaveArrived ? $modal.toast : $modal.alert
  if (quiet || (hasLeft && !isChange(options))) console.warn(api, text)
  else void tell(hasLeft && !mayHaveArrived ? t('Not done: %s', text) : text)
  undo?.()
  if (isChange(options) && options.on) changeFailed.emit(options.on)
  if (mayHaveArrived) screenOutdated.emit()
  if (!isRefused && !(error instanceof HttpError || error instanceof NotSent)) console.error(error)
}
