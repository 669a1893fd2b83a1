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
    { name: 'EventAdd', path: '/events/add', ...form },
    { name: 'EventAddType', path: '/events/add/:sParentType/:iParentId', sample: '/events/add/group/42', ...form },
    { name: 'EventEdit', path: '/events/edit/:id', sample: '/events/edit/501', ...form },
    { name: 'EventHome', path: '/events', props: { sView: 'upcoming' }, ...home },
    { name: 'EventPast', path: '/events/past', props: { sView: 'past' }, ...home },
    { name: 'EventMy', path: '/events/my', props: { sView: 'my' }, ...home },
    { name: 'EventDetail', path: '/event/:id', sample: '/event/501', props: { tab: 'info' }, ...page },
    {
      name: 'EventActivity',
      path: '/event/:id/activity',
      sample: '/event/501/activity',
      props: { tab: 'activity' },
      ...page,
    },
    { name: 'EventPhoto', path: '/event/:id/photos', sample: '/event/501/photos', props: { tab: 'photos' }, ...page },
    {
      name: 'eventIdAddPhotos',
      path: '/event/:id/add_photos',
      sample: '/event/501/add_photos',
      component: () => import('./add-photos'),
      history: false,
    },
    { name: 'VteventDetail', path: '/vtevent/:id', sample: '/vtevent/501', props: { tab: 'info' }, ...page },
  ],
})
