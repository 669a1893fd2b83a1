import { reactive } from 'vue'
import { $globalData } from './global-data'
import { newNotification } from '@/global/device/push'
import { send } from '@/global/request/send'
import { sessionBegins, sessionEnds } from './session'

/** How much waits for the member. */
export interface Stat {
  totalRequest: number
  totalMessage: number
  totalNotification: number
}

const PERIOD = 30_000
let timer: ReturnType<typeof setInterval> | undefined
let asked = 0
/** A reply to this question or an older one comes too late. */
let answered = 0

/** One set of counters for the whole app, asked for as long as a member is signed in. */
export const $counters = reactive({
  isProcessingMarkRead: false,

  get: (): Partial<Stat> => $globalData.get<Stat>('stat') ?? {},

  async getStat(): Promise<void> {
    const question = ++asked
    const isClosed = () => question <= answered
    const reply = await send('notification/update', undefined, { quiet: true, isPoll: true, isClosed })
    if (!reply) return
    answered = question
    $globalData.set('stat', {
      totalRequest: reply.iNumberOfFriendRequest,
      totalMessage: reply.iNumberOfMessage,
      totalNotification: reply.iNumberNotification,
    })
  },

  /** Answers whether it worked. */
  async markReadAllNotification(): Promise<boolean> {
    const session = timer
    const isClosed = () => session !== timer
    const reply = await send('notification/markreadall', undefined, {
      on: $counters,
      busy: 'isProcessingMarkRead',
      isClosed,
    })
    if (!reply) return false
    answered = asked
    $globalData.set('stat', { ...$counters.get(), totalNotification: 0 })
    return true
  },
})

export function startCounters(): void {
  sessionBegins.add(() => {
    timer = setInterval($counters.getStat, PERIOD)
    void $counters.getStat()
  })
  sessionEnds.add(() => {
    clearInterval(timer)
    timer = undefined
    answered = asked
  })
  newNotification.add(() => void (timer && $counters.getStat()))
}
