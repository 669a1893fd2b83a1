import { definePackage } from '@/global/screens'
import { startCounters } from '@/global/service/counters'
import { $menu } from '@/global/service/menu'
import { startPushes } from '@/global/service/notification'
import { router } from '@/global/service/router'

export default definePackage({
  name: 'core',
  screens: [
    {
      name: 'PrivatePage',
      path: '/core/private-page',
      component: () => import('./private-page.vue'),
      history: false,
    },
  ],
  start() {
    startCounters()
    startPushes()
    router.afterEach(to => {
      $menu.close()
      if (to.meta.module) $menu.setActiveItem(to.meta.module)
    })
  },
})
