import { members, type SiteMember } from './members.ts'
import comment from './comment.ts'
import core from './core.ts'
import goal from './goal.ts'
import info from './info.ts'
import notification from './notification.ts'
import people from './people.ts'
import planner from './planner.ts'
import user from './user.ts'

/** A request as the handlers see it: query, JSON body and form fields all arrive as `data`. */
export interface Call {
  api: string
  method: string
  data: Record<string, any>
  token: string
  files: { field: string; name: string; type: string; url: string }[]
  /** Who asks. Requests that need no session have nobody. */
  me: SiteMember
}

export type Handler = (call: Call) => unknown

/** One file a package: makes its content anew for each site and answers the package's requests. */
export type SitePart = (site: Site) => {
  requests: Record<string, Handler>
  /** These need no session. */
  open?: Record<string, Handler>
}

/** What can happen to a reply: refused by the site, slow, never arriving, or something else than expected. */
export type Fault = 'refuse' | 'slow' | 'lose' | { reply: unknown }

export const refuse = (error_message: string, error_code = 1) => ({ error_code, error_message })

/** A stand-in for the site's server. It keeps its content in memory and remembers what the app changes until it stops. */
export class Site {
  readonly members = members()
  readonly sessions = new Map<string, SiteMember>([['sample-token', this.members[0]!]])
  /** Everything that was asked, oldest first. */
  readonly calls: Call[] = []
  readonly uploads: { type: string; content: Uint8Array }[] = []
  private readonly requests: Record<string, Handler> = {}
  private readonly open: Record<string, Handler> = {}
  private readonly faults = new Map<string, Fault[]>()
  private lastId = 10_000

  constructor() {
    for (const part of [core, user, comment, info, notification, people, goal, planner]) {
      const { requests, open } = part(this)
      Object.assign(this.requests, requests)
      Object.assign(this.open, open)
    }
  }

  /** An id that nothing has yet. */
  newId = (): number => ++this.lastId

  member(id: unknown): SiteMember | undefined {
    return this.members.find(member => member.iUserId === Number(id))
  }

  signIn(member: SiteMember): string {
    const token = `token-${member.iUserId}-${this.newId()}`
    this.sessions.set(token, member)
    return token
  }

  /** Makes the next reply to a request go wrong. */
  next(api: string, fault: Fault): void {
    this.faults.set(api, [...(this.faults.get(api) ?? []), fault])
  }

  /** The data of every request of one kind, oldest first. */
  asked(api: string): Record<string, any>[] {
    return this.calls.filter(call => call.api === api).map(call => call.data)
  }

  /** From request to reply; undefined: the reply never arrives. */
  async handle(request: Omit<Call, 'me' | 'files'> & Partial<Pick<Call, 'files'>>): Promise<unknown> {
    const me = this.sessions.get(request.token)
    const call = { files: [], ...request, me: me! }
    this.calls.push(call)

    const fault = this.faults.get(call.api)?.shift()
    if (fault === 'refuse') return refuse('The site refused this.')
    if (fault === 'lose') return undefined
    if (typeof fault === 'object') return fault.reply
    if (fault === 'slow') await new Promise(done => setTimeout(done, 1500))

    const handler = this.open[call.api] ?? (me && this.requests[call.api])
    if (handler) return structuredClone(await handler(call)) ?? {}
    if (this.requests[call.api]) return refuse('Please sign in first.')
    console.warn('The stand-in does not know the request', call.api)
    return refuse(`Unknown request ${call.api}`)
  }
}

/** One page of a list, counted from 1. */
export function page<T>(rows: T[], number: unknown, size: unknown, usual = 10): T[] {
  const length = Number(size) || usual
  const first = ((Number(number) || 1) - 1) * length
  return rows.slice(first, first + length)
}

/** The next rows of a list that is asked for by the ids it holds: `iMaxId` is the last one's. */
export function pageById<T>(rows: T[], id: (row: T) => unknown, data: Record<string, any>, size: unknown): T[] {
  const find = (wanted: unknown) => rows.findIndex(row => String(id(row)) === String(wanted))
  if (data.sAction === 'new') return rows.slice(0, Math.max(find(data.iMinId), 0))
  const first = find(data.iMaxId) + 1
  return rows.slice(first, first + (Number(size) || 10))
}

export const now = () => Math.floor(Date.now() / 1000)
export const daysAgo = (days: number) => now() - days * 86_400
