import type { Push } from '@/global/device/new-push'
import { $http2 } from '@/global/request/http2'
import { isRefusedByServer } from '@/global/request/reply'
import { $coreSettings } from '@/global/session/core-settings'
import { getNotificationAddress, getPushAddress } from './notification-routes'

const RETRY_DELAY = 2000
/** Later, a new screen would surprise the member, who is doing something else by then. */
const LONGEST_WAIT = 15_000

/** Returns the address of the screen that a tapped push leads to. Undefined if there is none, or it can't be loaded. */
export async function loadPushAddress(push: Push, isWanted: () => boolean): Promise<string | undefined> {
  if (push.sType === 'notification') {
    const record = await loadNotification(push.iId, isWanted)
    return record && getNotificationAddress(record)
  }
  if (push.sType === 'chat') return getPushAddress({ ...push, chat_module: await $coreSettings.findChat() })
  return getPushAddress(push)
}

/** Tries again for a while if the connection fails, because a phone that has just been woken is often still offline. */
async function loadNotification(iNotificationId: unknown, isWanted: () => boolean) {
  const deadline = Date.now() + LONGEST_WAIT
  for (;;) {
    try {
      return await $http2.get('notification/detail', { iNotificationId })
    } catch (error) {
      console.warn('notification/detail', error)
      if (isRefusedByServer(error)) return
    }
    await new Promise(done => setTimeout(done, RETRY_DELAY))
    if (!isWanted() || Date.now() > deadline) return
  }
}
