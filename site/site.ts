import { randomUUID } from 'node:crypto'
import type { WebSocket } from 'ws'
import { createSampleMembers, type SiteMember } from './content/members.ts'
import { FIRST_ID, isNew } from './content/per-site.ts'

type Data = Record<string, any>

/** A request in the form that handlers receive. `data` has the parameters of its address and the fields of its body. */
export interface Call {
  api: string
  method: string
  data: Data
  token: string
  /** The language that the app is set to. */
  language?: string
  files: { field: string; name: string; type: string; url: string }[]
  /** The member who sends the request. Undefined if nobody is signed in, which can happen only to handlers in `open`. */
  me: SiteMember
  /** The port on which the app reaches the site. */
  port?: number
}

/** The server's end of a WebSocket. */
export type SiteSocket = Pick<WebSocket, 'send' | 'close' | 'onmessage' | 'onclose'>

export type Handler = (call: Call) => unknown

/**
 * Each file in `answers/` exports a function of this type. It returns the handlers for the requests of one package.
 *
 * It's called once for each member, who is `site.me`. So data that is created in this function belongs to that member only.
 * Data that all members share is in `content/`.
 */
export type SitePart = (site: Site) => {
  requests: Record<string, Handler>
  /** Handlers for requests that work without a session. */
  open?: Record<string, Handler>
  /** The permissions that members have, such as "album.view". */
  allows?: string[]
}

/** What can go wrong with a request in tests. */
export type Fault =
  | 'refuse'
  | 'slow'
  /** The request gets lost, so it's neither processed nor answered. */
  | 'lose'
  /** The request isn't processed, but answered with this. */
  | { reply: unknown }
  /** The request is processed, and then this function changes the response. */
  | { change: (reply: unknown) => unknown }
  /** The response of a proxy instead of the site: `{ status: 502 }`, or `{ status: 200, text: 'Sign in to Wi-Fi' }`. */
  | { status: number; text?: string }

interface RegisteredHandler {
  handler: Handler
  isOpen: boolean
  file: string
}

const parts = import.meta.glob<SitePart>('./answers/**/*.ts', { eager: true, import: 'default' })

/** Stands for everyone who isn't signed in. */
const nobody = { iUserId: 0 } as SiteMember

/**
 * A stand-in for the site's server, for development and tests. It keeps all content in memory, and loses the app's changes
 * when it stops.
 */
export class Site {
  readonly members = createSampleMembers()
  readonly sessions = new Map<string, SiteMember | undefined>([['sample-token', this.members[0]!]])
  /**
   * The original object, whose `me` is the sample member. Other members get objects of their own, which inherit everything
   * except `me` from this one.
   */
  readonly root: Site = this
  readonly me: SiteMember = this.members[0]!
  /** Members who have deleted their account. Their posts are still there. */
  readonly former: SiteMember[] = []
  /** The handlers of each member, by the names of the requests that they handle. */
  private readonly handlers = new Map<SiteMember, Map<string, RegisteredHandler>>()
  /** All requests that the site has received, oldest first. */
  readonly calls: Call[] = []
  /** The permissions that all members have, collected from the `allows` of the files in `answers/`. */
  readonly allowed: Record<string, 1> = {}
  readonly uploads: { type: string; content: Uint8Array }[] = []
  /** The site's settings that the app can request. */
  readonly settings = { chat_module: 'vtchat' }
  /** Called with each new WebSocket of the chat. Replaced by `answers/chat-vtchat.ts`. */
  connect: (socket: SiteSocket) => void = () => {}
  /** All messages that the site has received over WebSockets, oldest first. */
  readonly frames: { action: string; data: Data }[] = []
  /** A fault for every response, except those with a fault of their own from `next`. */
  always?: Fault
  private readonly faults = new Map<string, Fault[]>()
  private lastId = FIRST_ID

  constructor() {
    this.handlers.set(this.me, this.createHandlers(this))
  }

  /** Creates the handlers of a member, who is `site.me`. Also collects the permissions in `allowed`. */
  private createHandlers(site: Site) {
    const registered = new Map<string, RegisteredHandler>()
    for (const [file, part] of Object.entries(parts)) {
      const { requests, open = {}, allows = [] } = part(site)
      for (const action of allows) this.allowed[action] = 1
      for (const [isOpen, handlers] of [[true, open] as const, [false, requests] as const])
        for (const [api, handler] of Object.entries(handlers)) {
          const other = registered.get(api)
          if (other) throw new Error(`The stand-in answers "${api}" twice: in ${other.file} and in ${file}`)
          registered.set(api, { handler, isOpen, file })
        }
    }
    return registered
  }

  private getHandlers(me: SiteMember) {
    if (!this.handlers.has(me)) this.handlers.set(me, this.createHandlers(Object.create(this, { me: { value: me } })))
    return this.handlers.get(me)!
  }

  /** Returns an id that no item has yet. */
  newId = (): number => ++this.lastId

  member(id: unknown): SiteMember | undefined {
    return [...this.members, ...this.former].find(member => member.iUserId === Number(id))
  }

  /** Returns the token of a new session. */
  signIn(member: SiteMember): string {
    const token = `token-${member.iUserId}-${randomUUID()}`
    this.sessions.set(token, member)
    return token
  }

  /**
   * Returns the member who is signed in with this token. The stand-in loses its sessions when it restarts. Tokens
   * contain the member's id, so that sample members stay signed in nevertheless.
   */
  private findMember(token: string): SiteMember | undefined {
    if (this.sessions.has(token)) return this.sessions.get(token)
    const [, id] = /^token-(\d+)-/.exec(token) ?? []
    return isNew(id) ? undefined : this.members.find(({ iUserId }) => iUserId === Number(id))
  }

  /**
   * Makes the next response to this request go wrong, or as many as `times` says. A second call is for the response after
   * that, and so on. A form that edits something loads it twice: when it opens, and when it's saved.
   */
  next(api: string, fault: Fault, times = 1): void {
    this.faults.set(api, [...(this.faults.get(api) ?? []), ...Array<Fault>(times).fill(fault)])
  }

  /** Returns the data of all requests of this name, oldest first. */
  asked(api: string): Data[] {
    return this.calls.filter(call => call.api === api).map(call => call.data)
  }

  hasHandler = (api: string): boolean => this.getHandlers(this.me).has(api)

  /** Returns the response to a request: data to be sent as JSON, a `Response`, or undefined if it gets lost. */
  async handle(request: Omit<Call, 'me' | 'files'> & Partial<Pick<Call, 'files'>>): Promise<unknown> {
    const me = this.findMember(request.token)
    const call = { files: [], ...request, me: me! }
    this.calls.push(call)

    const fault = this.faults.get(call.api)?.shift() ?? this.always
    if (fault === 'refuse') return refuse('The site refused this.')
    if (fault === 'lose') return undefined
    if (typeof fault === 'object' && 'reply' in fault) return fault.reply
    if (typeof fault === 'object' && 'status' in fault) return new Response(fault.text, fault)
    if (fault === 'slow') await new Promise(done => setTimeout(done, 1500))

    const registered = this.getHandlers(me ?? nobody).get(call.api)
    if (!registered) {
      console.warn('The stand-in does not know the request', call.api)
      return refuse(`Unknown request ${call.api}`)
    }
    if (!me && !registered.isOpen) return refuse('Please sign in first.')
    const reply = structuredClone(await registered.handler(call)) ?? {}
    return typeof fault === 'object' ? fault.change(reply) : reply
  }
}

export function refuse(error_message: string, error_code = 1) {
  return { error_code, error_message }
}

/** Creates a handler that finds the item named in the request, and passes it to `run`. */
export type CreateItemHandler<T> = (run: (item: T, call: Call) => unknown) => Handler

/**
 * Returns a function that creates handlers for requests that name an item. `find` finds this item by the data of a request.
 * If it doesn't exist, the request is refused.
 *
 *     const withGoal = requireItem(({ iGoalId }) => goals.find(({ id }) => id === Number(iGoalId)))
 *     requests: { 'goal/goalDelete': withGoal(goal => drop(goals, goal)) }
 */
export function requireItem<T>(find: (data: Data) => T | undefined): CreateItemHandler<T> {
  return run => call => {
    const item = find(call.data)
    return item === undefined ? refuse('This can not be found.') : run(item, call)
  }
}

/** Adds a prefix to the names of requests. For example, "fetch_review" becomes "vtlisting/fetch_review". */
export const addPrefix = (prefix: string, handlers: Record<string, Handler>): Record<string, Handler> =>
  Object.fromEntries(Object.entries(handlers).map(([api, handler]) => [prefix + api, handler]))

/** Removes an item from a list, if it's there. */
export function drop<T>(list: T[], item: T): void {
  const index = list.indexOf(item)
  if (index >= 0) list.splice(index, 1)
}

/** Returns one page of a list. The first page has the number 1. */
export function getPage<T>(rows: T[], number: unknown, size: unknown): T[] {
  const length = Number(size) || 10
  const first = ((Number(number) || 1) - 1) * length
  return rows.slice(first, first + length)
}

/**
 * Returns one page of a list, for requests that name a row of the list instead of a page number. The page has the rows after
 * the one with the id `iMaxId`. If `sAction` is "new", it has all rows before the one with the id `iMinId`.
 */
export function getPageById<T>(rows: T[], id: (row: T) => unknown, data: Data, size: unknown): T[] {
  const findIndex = (wanted: unknown) => rows.findIndex(row => String(id(row)) === String(wanted))
  if (data.sAction === 'new') return rows.slice(0, Math.max(findIndex(data.iMinId), 0))
  return getPageAfter(rows, row => String(id(row)) === String(data.iMaxId), size)
}

/** Returns the rows after the last one that the app has loaded, or the first page if it has none. */
export function getPageAfter<T>(rows: T[], isLast: (row: T) => boolean, size: unknown): T[] {
  const first = rows.findIndex(isLast) + 1
  return rows.slice(first, first + (Number(size) || 10))
}

/** True if one of these HTML texts contains the search term. An empty term is found everywhere. */
export function isFound(search: unknown, ...texts: string[]): boolean {
  const wanted = String(search ?? '').toLowerCase()
  return texts.some(text => toText(text).toLowerCase().includes(wanted))
}

const signs = { '&': '&amp;', '<': '&lt;', '>': '&gt;' }

/** Converts typed text to HTML, the format in which the site stores and sends all texts. */
export function toMarkup(text: unknown): string {
  const escaped = String(text ?? '').replace(/[&<>]/g, sign => signs[sign as keyof typeof signs])
  return escaped.replaceAll('\n', '<br />')
}

/** Converts HTML from `toMarkup` back to the text as it was typed. */
export const toText = (markup: string): string =>
  Object.entries(signs).reduceRight(
    (read, [sign, name]) => read.replaceAll(name, sign),
    markup.replaceAll('<br />', '\n'),
  )

/**
 * Converts typed text to HTML, and returns HTML unchanged. The app sends HTML if the text was written in the site's editor,
 * or if the member hasn't changed it.
 */
export const ensureMarkup = (text: unknown): string =>
  /<\/|<(?:br|hr|img)\b|<!--|&#?\w+;/.test(String(text)) ? String(text) : toMarkup(text)
