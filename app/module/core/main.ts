import { definePackage } from '@/global/screens'
import { keepCountersUpdated } from '@/global/session/counters'
import { $menu, hasNativeMenu } from '@/global/navigation/menu'
import { setUpPushes } from '@/global/navigation/notification'
import { router } from '@/global/navigation/router'

export default definePackage({
  name: 'core',
  feed: () => import('./feed'),
  message: () => import('./message'),
  screens: [{ path: '/core/private-page', component: () => import('./private-page.vue'), history: false }],
  start() {
    keepCountersUpdated()
    setUpPushes()
    if (hasNativeMenu) void import('./menu/native-menu').then(({ setUpNativeMenu }) => setUpNativeMenu())
    router.afterEach(to => {
      $menu.close()
      if (to.meta.module) $menu.active = to.meta.module
    })
  },
})
