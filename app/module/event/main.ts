import { calendarOutline } from 'ionicons/icons'
import { definePackage, type Screen } from '@/global/screens'

const home = {
  component: () => import('./events.vue'),
  page: 'events',
  permission: 'event.view',
  history: { title: 'Events', isRoot: true },
} satisfies Partial<Screen>

const form = { component: () => import('./event-form'), history: false } satisfies Partial<Screen>

const page = { component: () => import('./event-page.vue'), page: 'event' } satisfies Partial<Screen>

export default definePackage({
  name: 'event',
  feed: () => import('./feed'),
  menu: [{ label: 'Events', icon: calendarOutline, address: '#/app/events', permission: 'event.view' }],
  screens: [
    { path: '/events/add', ...form },
    { path: '/events/add/:sParentType/:iParentId', sample: '/events/add/group/42', ...form },
    { path: '/events/edit/:id', sample: '/events/edit/501', ...form },
    { path: '/events', props: { sView: 'upcoming' }, ...home },
    { path: '/events/past', props: { sView: 'past' }, ...home },
    { path: '/events/my', props: { sView: 'my' }, ...home },
    { path: '/event/:id', alias: '/vtevent/:id', sample: '/event/501', props: { tab: 'info' }, ...page },
    {
      path: '/event/:id/activity',
      sample: '/event/501/activity',
      props: { tab: 'activity' },
      ...page,
    },
    { path: '/event/:id/photos', sample: '/event/501/photos', props: { tab: 'photos' }, ...page },
    {
      path: '/event/:id/add_photos',
      sample: '/event/501/add_photos',
      component: () => import('./add-photos'),
      history: false,
    },
  ],
})
