import { reactive } from 'vue'
import { $site } from '@/settings/site'
import { isInactive } from '@/global/device/pace'
import { storage } from '@/global/device/storage'
import { $http2, inSession } from '@/global/request/http2'
import { HttpError, Refusal } from '@/global/request/reply'
import { sessionBegins, sessionEnds } from './session'

const KEY = '_allowData'
type Allowed = Record<string, unknown>

/** How often the site is asked again until its first answer on this phone. */
const RETRY_PERIOD = 10_000
/** A tap on a link waits no longer than this for the site's answer. */
const LONGEST_WAIT = 2000

/** `allowed` is missing until the site's first answer. */
const permissions = reactive<{ allowed?: Allowed }>({})
let answered: Promise<boolean> = Promise.resolve(false)
let timers: ReturnType<typeof setInterval>[] = []

const ask = () => inSession($http2.get<Allowed>('core/allows', undefined, { kind: 'poll' }))

/** Asks the site what the member may do. Answers whether it has said so. */
export async function updatePerms(): Promise<boolean> {
  if (isInactive()) return false
  try {
    const reply = await ask()
    permissions.allowed = reply || {}
    storage.setRecord(KEY, permissions.allowed)
    return true
  } catch (error) {
    // Until the next try, the site's last answer holds.
    if (error instanceof Refusal) permissions.allowed ??= {}
    console.warn('core/allows', error)
    return false
  }
}

/** Whether the site has ended the session. It refuses even this then, and has told it before. */
export async function isSessionOver(): Promise<boolean> {
  const wasTold = !!storage.getRecord(KEY)
  try {
    await ask()
    return false
  } catch (error) {
    return wasTold && (error instanceof Refusal || (error instanceof HttpError && [401, 403].includes(error.status)))
  }
}

sessionBegins.add(() => {
  permissions.allowed = storage.getRecord<Allowed>(KEY)
  answered = updatePerms()
  timers = [
    setInterval(updatePerms, $site.cachedSettingInterval),
    setInterval(() => void (permissions.allowed || updatePerms()), RETRY_PERIOD),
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
 * Whether a screen with this permission may open. If the site's last answer doesn't allow it, this waits a moment for
 * the first answer of this session. If the site has never answered, the screen opens: its own requests will show that
 * the connection is lost, or be refused.
 */
export async function isAllowed(action: string): Promise<boolean> {
  if (!getPerm(action)) await Promise.race([askOnce(), new Promise(done => setTimeout(done, LONGEST_WAIT))])
  return !permissions.allowed || getPerm(action)
}
