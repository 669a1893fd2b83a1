import { screenCloses } from '@/global/base/while-open'
import { $coreSettings } from '@/global/session/core-settings'
import { getNotificationAddress, getPushAddress } from './notification-routes'
import { send } from '@/global/request/send'
import { goToPage } from './navigation'
import { router } from './router'
import { $session, sessionBegins, sessionEnds } from '@/global/session/session'
import { listenToPushes, type Push, registerPushes, unregisterPushes } from '@/global/device/push'

/** Goes up with each tapped push and each new screen: what was asked for before that leads nowhere any more. */
let asked = 0
screenCloses.add(() => void asked++)

export const $notification = {
  /** Opens the screen that a push names. One that starts the app waits for the home screen, which then lies below it. */
  async gotoDetailPage(push: Push): Promise<void> {
    await router.isReady()
    if (!$session.isOpen()) return
    const question = ++asked
    const address =
      push.sType === 'notification'
        ? await findNotificationAddress(push.iId)
        : getPushAddress({ ...push, chat_module: push.sType === 'chat' && (await $coreSettings.findChat()) })
    if (address && question === asked) goToPage(address)
  },
}

async function findNotificationAddress(iNotificationId: unknown): Promise<string | undefined> {
  const record = await send('notification/detail', { iNotificationId }, { method: 'get', quiet: true })
  return record && getNotificationAddress(record)
}

export function startPushes(): void {
  listenToPushes({
    registered: device => {
      if ($session.isOpen()) void send('device/register', device, { quiet: true })
    },
    tapped: push => void $notification.gotoDetailPage(push),
  })
  sessionBegins.add(() => void registerPushes())
  sessionEnds.add(() => void unregisterPushes())
}
