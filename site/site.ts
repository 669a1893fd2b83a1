import { randomUUID } from 'node:crypto'
import type { WebSocket } from 'ws'
import { members, type SiteMember } from './content/members.ts'
import { FIRST_ID, isNew } from './content/per-site.ts'

type Data = Record<string, any>

/** A request as the handlers see it: query, JSON body and form fields all arrive as `data`. */
export interface Call {
  api: string
  method: string
  data: Data
  token: string
  /** That of the app. */
  language?: string
  files: { field: string; name: string; type: string; url: string }[]
  /** Who asks. Requests that need no session have nobody. */
  me: SiteMember
  /** Where the app reaches the site. */
  port?: number
}

/** The site's end of a socket. */
export type SiteSocket = Pick<WebSocket, 'send' | 'close' | 'onmessage' | 'onclose'>

export type Handler = (call: Call) => unknown

/**
 * What a file in `answers/` exports. It answers its package's requests to one member, `site.me`, and runs anew for each:
 * what it keeps is theirs alone. What all see lies in `content/`.
 */
export type SitePart = (site: Site) => {
  requests: Record<string, Handler>
  /** These need no session. */
  open?: Record<string, Handler>
  /** What the site lets members do here, such as "album.view". */
  allows?: string[]
}

/**
 * What can happen to a reply: refused by the site, slow, never arriving, something else than expected, or changed. With a
 * `status`, somebody else has answered, such as a proxy: `{ status: 502 }`, or with a status of 200 any `text` in the
 * place of JSON.
 */
export type Fault =
  | 'refuse'
  | 'slow'
  | 'lose'
  | { reply: unknown }
  | { change: (reply: unknown) => unknown }
  | { status: number; text?: string }

interface Answer {
  handler: Handler
  isOpen: boolean
  file: string
}

const parts = import.meta.glob<SitePart>('./answers/**/*.ts', { eager: true, import: 'default' })

/** Who isn't signed in. */
const nobody = { iUserId: 0 } as SiteMember

/** A stand-in for the site's server. It keeps its content in memory and remembers what the app changes until it stops. */
export class Site {
  readonly members = members()
  readonly sessions = new Map<string, SiteMember | undefined>([['sample-token', this.members[0]!]])
  /** The site itself is how the sample member sees it; the others have views of their own. */
  readonly root: Site = this
  readonly me: SiteMember = this.members[0]!
  /** Those who have left. What they wrote is still there. */
  readonly former: SiteMember[] = []
  private readonly answers = new Map<SiteMember, Map<string, Answer>>()
  /** Everything that was asked, oldest first. */
  readonly calls: Call[] = []
  /** What members may do, from all packages. */
  readonly allowed: Record<string, 1> = {}
  readonly uploads: { type: string; content: Uint8Array }[] = []
  /** What the app may ask about the site itself. */
  readonly settings = { chat_module: 'vtchat' }
  /** Takes a socket of the chat. */
  connect: (socket: SiteSocket) => void = () => {}
  /** What has come over sockets, oldest first. */
  readonly frames: { action: string; data: Data }[] = []
  /** Happens to every reply that no `next` waits for. */
  always?: Fault
  private readonly faults = new Map<string, Fault[]>()
  private lastId = FIRST_ID

  constructor() {
    this.answers.set(this.me, this.makeAnswers(this))
  }

  private makeAnswers(site: Site) {
    const answers = new Map<string, Answer>()
    for (const [file, part] of Object.entries(parts)) {
      const { requests, open = {}, allows = [] } = part(site)
      for (const action of allows) this.allowed[action] = 1
      for (const [isOpen, handlers] of [[true, open] as const, [false, requests] as const])
        for (const [api, handler] of Object.entries(handlers)) {
          const other = answers.get(api)
          if (other) throw new Error(`The stand-in answers "${api}" twice: in ${other.file} and in ${file}`)
          answers.set(api, { handler, isOpen, file })
        }
    }
    return answers
  }

  private answersTo(me: SiteMember) {
    if (!this.answers.has(me)) this.answers.set(me, this.makeAnswers(Object.create(this, { me: { value: me } })))
    return this.answers.get(me)!
  }

  /** An id that nothing has yet. */
  newId = (): number => ++this.lastId

  member(id: unknown): SiteMember | undefined {
    return [...this.members, ...this.former].find(member => member.iUserId === Number(id))
  }

  signIn(member: SiteMember): string {
    const token = `token-${member.iUserId}-${randomUUID()}`
    this.sessions.set(token, member)
    return token
  }

  /** Whose session it is. Those of the sample members go on after a restart, which forgets everything else. */
  private whose(token: string): SiteMember | undefined {
    if (this.sessions.has(token)) return this.sessions.get(token)
    const [, id] = /^token-(\d+)-/.exec(token) ?? []
    return isNew(id) ? undefined : this.members.find(({ iUserId }) => iUserId === Number(id))
  }

  /** Makes the next reply to a request go wrong. */
  next(api: string, fault: Fault): void {
    this.faults.set(api, [...(this.faults.get(api) ?? []), fault])
  }

  /** The data of every request of one kind, oldest first. */
  asked(api: string): Data[] {
    return this.calls.filter(call => call.api === api).map(call => call.data)
  }

  knows = (api: string): boolean => this.answersTo(this.me).has(api)

  /** From request to reply; undefined: the reply never arrives. What isn't JSON is a `Response`. */
  async handle(request: Omit<Call, 'me' | 'files'> & Partial<Pick<Call, 'files'>>): Promise<unknown> {
    const me = this.whose(request.token)
    const call = { files: [], ...request, me: me! }
    this.calls.push(call)

    const fault = this.faults.get(call.api)?.shift() ?? this.always
    if (fault === 'refuse') return refuse('The site refused this.')
    if (fault === 'lose') return undefined
    if (typeof fault === 'object' && 'reply' in fault) return fault.reply
    if (typeof fault === 'object' && 'status' in fault) return new Response(fault.text, fault)
    if (fault === 'slow') await new Promise(done => setTimeout(done, 1500))

    const answer = this.answersTo(me ?? nobody).get(call.api)
    if (answer && (me || answer.isOpen)) {
      const reply = structuredClone(await answer.handler(call)) ?? {}
      return typeof fault === 'object' ? fault.change(reply) : reply
    }
    if (answer) return refuse('Please sign in first.')
    console.warn('The stand-in does not know the request', call.api)
    return refuse(`Unknown request ${call.api}`)
  }
}

export function refuse(error_message: string, error_code = 1) {
  return { error_code, error_message }
}

/**
 * Answers about one thing that the request names; one that isn't there is refused.
 *
 *     const withGoal = about(({ iGoalId }) => goals.find(({ id }) => id === Number(iGoalId)))
 *     requests: { 'goal/goalDelete': withGoal(goal => drop(goals, goal)) }
 */
export function about<T>(find: (data: Data) => T | undefined) {
  return (run: (found: T, call: Call) => unknown): Handler =>
    call => {
      const found = find(call.data)
      return found === undefined ? refuse('This can not be found.') : run(found, call)
    }
}

export function drop<T>(list: T[], item: T): void {
  list.splice(list.indexOf(item), 1)
}

/** One page of a list, counted from 1. */
export function page<T>(rows: T[], number: unknown, size: unknown): T[] {
  const length = Number(size) || 10
  const first = ((Number(number) || 1) - 1) * length
  return rows.slice(first, first + length)
}

/** The next rows of a list that is asked for by the ids it holds: `iMaxId` is the last one's. */
export function pageById<T>(rows: T[], id: (row: T) => unknown, data: Data, size: unknown): T[] {
  const find = (wanted: unknown) => rows.findIndex(row => String(id(row)) === String(wanted))
  if (data.sAction === 'new') return rows.slice(0, Math.max(find(data.iMinId), 0))
  return pageAfter(rows, row => String(id(row)) === String(data.iMaxId), size)
}

/** The rows that follow the last one that the app has, or the first ones. */
export function pageAfter<T>(rows: T[], isLast: (row: T) => boolean, size: unknown): T[] {
  const first = rows.findIndex(isLast) + 1
  return rows.slice(first, first + (Number(size) || 10))
}

/** Whether a search finds one of these texts, which are markup; an empty one finds everything. */
export function isFound(search: unknown, ...texts: string[]): boolean {
  const wanted = String(search ?? '').toLowerCase()
  return texts.some(text => toText(text).toLowerCase().includes(wanted))
}

const signs = { '&': '&amp;', '<': '&lt;', '>': '&gt;' }

/** What somebody typed, as the site keeps and sends it. */
export function toMarkup(text: unknown): string {
  const escaped = String(text ?? '').replace(/[&<>]/g, sign => signs[sign as keyof typeof signs])
  return escaped.replaceAll('\n', '<br />')
}

/** And as it was typed. */
export const toText = (markup: string): string =>
  Object.entries(signs).reduceRight(
    (read, [sign, name]) => read.replaceAll(name, sign),
    markup.replaceAll('<br />', '\n'),
  )

/** What somebody wrote: in the site's own editor as markup, elsewhere as it was typed. What it has sent, it knows again. */
export const readBody = (text: unknown): string =>
  /<\/|<(?:br|hr|img)\b|<!--|&#?\w+;/.test(String(text)) ? String(text) : toMarkup(text)
