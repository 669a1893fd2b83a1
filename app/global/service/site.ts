import { reactive } from 'vue'
import { Site } from '@/settings/site'
import { fetchReply, headers, isRefused } from './http2'
import { sessionBegins, sessionEnds } from './session'
import { storage } from './storage'

const KEY = '_allowData'
type Allowed = Record<string, unknown>

const permissions = reactive({ allowed: {} as Allowed })
let answered: Promise<boolean> = Promise.resolve(false)
let timer: ReturnType<typeof setInterval> | undefined

/** What the site lets the member do. The map is replaced whole by each good reply; answers whether there was one. */
async function updatePerms(): Promise<boolean> {
  if (!Site.isOnline) return false
  const { token } = headers
  try {
    const reply = await fetchReply<Allowed>(Site.getApiUrl('core/allows'))
    if (token !== headers.token) return false
    if (!isRefused(reply)) {
      permissions.allowed = reply || {}
      storage.setRecord(KEY, permissions.allowed)
      return true
    }
    console.warn('core/allows', reply.error_message)
  } catch {
    // The last answer goes on holding.
  }
  return false
}

sessionBegins.add(() => {
  permissions.allowed = storage.getRecord<Allowed>(KEY) ?? {}
  answered = updatePerms()
  timer = setInterval(updatePerms, Site.cachedSettingInterval)
})

sessionEnds.add(() => {
  clearInterval(timer)
  permissions.allowed = {}
  storage.remove(KEY)
})

export const $site = Object.assign(Site, {
  getHomePath: (): string => Site.home,
  getPerm: (action?: string): boolean => !!action && !!permissions.allowed[action],
  /** Waits for the first answer of the session, asking again if it got lost, then tells whether the member may. */
  async isAllowed(action: string): Promise<boolean> {
    if (!(await answered)) await (answered = updatePerms())
    return $site.getPerm(action)
  },
  updatePerms,
})
