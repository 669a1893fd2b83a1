import { reactive } from 'vue'
import { $site } from '@/settings/site'
import { isInBackgroundOrOffline } from '@/global/device/pace'
import { storage } from '@/global/device/storage'
import { $http2 } from '@/global/request/http2'
import { isRefusedByServer, Refusal } from '@/global/request/reply'
import { sessionBegins } from './session'

const KEY = '_allowData'
type Allowed = Record<string, unknown>

/** How often the server is asked again as long as it has never answered. */
const RETRY_PERIOD = 10_000
/** A tap on a link waits no longer than this for the permissions. */
const LONGEST_WAIT = 2000

/** `allowed` is undefined as long as the server has never answered. */
const permissions = reactive<{ allowed?: Allowed }>({})
/** The update with which a session begins or, if that has failed, its last repetition by `ensureFirstUpdate`. */
let firstUpdate: Promise<boolean> = Promise.resolve(false)

const fetchPermissions = () => $http2.get<Allowed>('core/allows', undefined, { kind: 'background' })

/** Loads what the member may do, unless the app is in the background or offline. Returns true on success. */
export async function updatePerms(): Promise<boolean> {
  if (isInBackgroundOrOffline()) return false
  try {
    const reply = await fetchPermissions()
    permissions.allowed = reply || {}
    storage.setRecord(KEY, permissions.allowed)
    return true
  } catch (error) {
    // The last known permissions stay valid. If there are none yet, a refusal means that the member has no permissions.
    if (error instanceof Refusal) permissions.allowed ??= {}
    console.warn('core/allows', error)
    return false
  }
}

/** Whether the server refuses to send the permissions. Then the session is over, or the member has none. */
export async function maySessionBeOver(): Promise<boolean> {
  try {
    await fetchPermissions()
    return false
  } catch (error) {
    return isRefusedByServer(error)
  }
}

/** Whether the server has ended the session. */
export async function isSessionOver(): Promise<boolean> {
  const hadPermissions = !!storage.getRecord(KEY)
  return (await maySessionBeOver()) && hadPermissions
}

sessionBegins.add(() => {
  permissions.allowed = storage.getRecord<Allowed>(KEY)
  firstUpdate = updatePerms()
  const loadMissing = () => {
    if (!permissions.allowed) void updatePerms()
  }
  setInterval(updatePerms, $site.cachedSettingInterval)
  setInterval(loadMissing, RETRY_PERIOD)
})

/** Whether the member may do this on the site, according to the last known permissions. */
export const getPerm = (action?: string): boolean => !!action && !!permissions.allowed?.[action]

async function ensureFirstUpdate(): Promise<void> {
  const isUpdated = await firstUpdate
  if (isUpdated) return
  firstUpdate = updatePerms()
  await firstUpdate
}

/**
 * Whether a screen with this permission may open. If the last known permissions don't allow it, this waits a moment for
 * current ones. If the server has never answered, the screen opens: its own requests will then show that the connection
 * is lost, or be refused.
 */
export async function mayOpenScreen(sitePermission: string): Promise<boolean> {
  if (!getPerm(sitePermission))
    await Promise.race([ensureFirstUpdate(), new Promise(done => setTimeout(done, LONGEST_WAIT))])
  return !permissions.allowed || getPerm(sitePermission)
}
