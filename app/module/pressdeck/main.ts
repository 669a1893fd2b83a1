import { radioOutline } from 'ionicons/icons'
import { definePackage, type Screen } from '@/global/screens'

const home = { page: 'pressdeck', history: { title: 'Press Deck', isRoot: true } } satisfies Partial<Screen>

export default definePackage({
  name: 'pressdeck',
  feed: () => import('./feed'),
  menu: [{ label: 'Press Deck', icon: radioOutline, address: '#/app/pressdeck' }],
  screens: [
    { path: '/pressdeck', component: () => import('./pressdeck-feeds.vue'), ...home },
    {
      path: '/pressdeck/subscription',
      component: () => import('./subscriptions.vue'),
      ...home,
    },
    {
      path: '/pressdeck_category/:id',
      sample: '/pressdeck_category/61',
      component: () => import('./pressdeck-feed-page.vue'),
    },
    {
      path: '/pressdeck_content/:id',
      sample: '/pressdeck_content/6101',
      component: () => import('./pressdeck-article-page.vue'),
    },
  ],
})
