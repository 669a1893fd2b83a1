import type { PageTab } from '@/global/ui/page/foot-tabs.vue'

export const tabs: PageTab[] = [
  { label: 'All News', address: '#/app/pressdeck' },
  { label: 'RSS Subscription', address: '#/app/pressdeck/subscription' },
]
