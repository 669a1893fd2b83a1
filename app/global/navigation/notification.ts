import { Capacitor } from '@capacitor/core'
import { screenCloses } from '@/global/visit/while-open'
import { markAllOutdated } from '@/global/request/changes'
import { send } from '@/global/request/send'
import { closeWebPage } from '@/global/device/browser'
import { goToPage } from './navigation'
import { router } from './router'
import { $session, sessionBegins } from '@/global/session/session'
import type { Push } from '@/global/device/new-push'

/** The last tapped push. Undefined once the member has moved on to another screen: then the push opens nothing. */
let tappedPush: Push | undefined
screenCloses.add(() => (tappedPush = undefined))

export const $notification = {
  /** Opens the screen that a push names. If the push has started the app, the way back leads to the home screen. */
  async gotoDetailPage(push: Push): Promise<void> {
    await router.isReady()
    if (!$session.isOpen()) return
    tappedPush = push
    const { loadPushAddress } = await import('./push-address')
    const isWanted = () => push === tappedPush
    const address = await loadPushAddress(push, isWanted)
    if (!address || !isWanted()) return
    // Data that was read a moment ago lacks what the push tells of, such as a new comment.
    markAllOutdated()
    closeWebPage()
    goToPage(address)
  },
}

export function setUpPushes(): void {
  if (!Capacitor.isPluginAvailable('PushNotifications')) return
  const loading = import('@/global/device/push')
  void loading.then(({ listenToPushes }) =>
    listenToPushes({
      registered: async device =>
        $session.isOpen() && !!(await send('device/register', device, { kind: 'background' })),
      tapped: push => void $notification.gotoDetailPage(push),
    }),
  )
  sessionBegins.add(() => void loading.then(({ registerPushes }) => registerPushes()))
}
