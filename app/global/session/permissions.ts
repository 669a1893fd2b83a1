import { reactive } from 'vue'
import { $site } from '@/settings/site'
import { storage } from '@/global/device/storage'
import { fetchReply, headers } from '@/global/request/http'
import { isRefused } from '@/global/request/reply'
import { sessionBegins, sessionEnds } from './session'

const KEY = '_allowData'
type Allowed = Record<string, unknown>

/** So often the site is asked as long as it has never answered on this phone. */
const SOON = 10_000
const LONGEST_WAIT = 2000

/** Nothing until the first answer. */
const permissions = reactive<{ allowed?: Allowed }>({})
let answered: Promise<boolean> = Promise.resolve(false)
let timers: ReturnType<typeof setInterval>[] = []

/** What the site lets the member do. The map is replaced whole by each good reply; answers whether there was one. */
export async function updatePerms(): Promise<boolean> {
  if (!$site.isOnline) return false
  const { token } = headers
  try {
    const reply = await fetchReply<Allowed>($site.getApiUrl('core/allows'))
    if (token !== headers.token) return false
    if (!isRefused(reply)) {
      permissions.allowed = reply || {}
      storage.setRecord(KEY, permissions.allowed)
      return true
    }
    permissions.allowed ??= {}
    console.warn('core/allows', reply.error_message)
  } catch {
    // The last answer goes on holding.
  }
  return false
}

sessionBegins.add(() => {
  permissions.allowed = storage.getRecord<Allowed>(KEY)
  answered = updatePerms()
  timers = [
    setInterval(updatePerms, $site.cachedSettingInterval),
    setInterval(() => void (permissions.allowed || updatePerms()), SOON),
  ]
})

sessionEnds.add(() => {
  timers.forEach(clearInterval)
  permissions.allowed = undefined
  storage.remove(KEY)
})

export const getPerm = (action?: string): boolean => !!action && !!permissions.allowed?.[action]

async function askOnce(): Promise<void> {
  if (!(await answered)) await (answered = updatePerms())
}

/**
 * Tells whether the member may. What the site's last answer allows opens at once; else the first one of the session is
 * waited for, but not longer than a tap can. Where the site has never said it, the screen opens: that tells of the lost
 * connection, and has the site decide.
 */
export async function isAllowed(action: string): Promise<boolean> {
  if (!getPerm(action)) await Promise.race([askOnce(), new Promise(done => setTimeout(done, LONGEST_WAIT))])
  return !permissions.allowed || getPerm(action)
}
