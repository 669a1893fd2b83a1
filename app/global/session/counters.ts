import { reactive } from 'vue'
import { $globalData } from './global-data'
import { Pace } from '@/global/device/pace'
import { newNotification } from '@/global/device/push'
import { send } from '@/global/request/send'
import { sessionBegins, sessionEnds } from './session'

/** How many friend requests, messages and notifications are new. */
export interface Stat {
  totalRequest: number
  totalMessage: number
  totalNotification: number
}

const PERIOD = 30_000
let pace: Pace | undefined
/** Requests are numbered, so that a late response can't overwrite newer numbers. */
let requestCount = 0
/** The response to this request is outdated, and so are all earlier ones. */
let outdatedRequest = 0
const ignorePendingReplies = () => void (outdatedRequest = requestCount)

/**
 * The numbers of new items, for all screens. The server is asked for them again and again while a member is signed in.
 */
export const $counters = reactive({
  /** All notifications are being marked as read. */
  isProcessing: false,

  get: (): Partial<Stat> => $globalData.get<Stat>('stat') ?? {},

  async getStat(): Promise<void> {
    const request = ++requestCount
    const reply = await send('notification/update', undefined, { kind: 'poll' })
    if (!reply || request <= outdatedRequest) return
    outdatedRequest = request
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
    ignorePendingReplies()
    $globalData.set('stat', { ...$counters.get(), totalNotification: 0 })
    return true
  },
})

export function startCounters(): void {
  sessionBegins.add(() => {
    // Not `pace`, which may belong to another session when the response comes.
    const ownPace: Pace = new Pace(() => $counters.getStat().then(() => ownPace.scheduleNext()), PERIOD)
    pace = ownPace
    ownPace.runNow()
  })
  sessionEnds.add(() => {
    pace?.stop()
    pace = undefined
    ignorePendingReplies()
  })
  newNotification.add(() => pace?.runNow())
}
