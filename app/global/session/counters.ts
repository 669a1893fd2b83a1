import { reactive } from 'vue'
import { $globalData } from './global-data'
import { Pace } from '@/global/device/pace'
import { newPush } from '@/global/device/new-push'
import { send } from '@/global/request/send'
import { $session, sessionBegins } from './session'

/** How many friend requests, messages and notifications are new. */
export interface Stat {
  totalRequest: number
  totalMessage: number
  totalNotification: number
}

const PERIOD = 30_000
/** Increased whenever the response to a pending request has become outdated, for example by the next request. */
let version = 0

/**
 * The numbers of new items, for all screens. The server is asked for them again and again while a member is signed in.
 */
export const $counters = reactive({
  /** All notifications are being marked as read. `send` sets this in its `record`. */
  isProcessing: false,

  get: (): Partial<Stat> => $globalData.get<Stat>('stat') ?? {},

  async getStat(): Promise<void> {
    const ownVersion = ++version
    const reply = await send('notification/update', undefined, { kind: 'background' })
    if (!reply || ownVersion !== version) return
    $globalData.set('stat', {
      totalRequest: reply.iNumberOfFriendRequest,
      totalMessage: reply.iNumberOfMessage,
      totalNotification: reply.iNumberNotification,
    })
  },

  /** Returns true on success. */
  async markReadAllNotification(): Promise<boolean> {
    const reply = await send('notification/markreadall', undefined, { record: $counters })
    if (!reply) return false
    version++
    $globalData.set('stat', { ...$counters.get(), totalNotification: 0 })
    return true
  },
})

export function keepCountersUpdated(): void {
  const pace = new Pace(async () => {
    await $counters.getStat()
    pace.scheduleNext()
  }, PERIOD)
  sessionBegins.add(() => pace.runNow())
  newPush.add(() => {
    if ($session.isOpen()) pace.runNow()
  })
}
