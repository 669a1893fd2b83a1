import { mailOutline } from 'ionicons/icons'
import { definePackage, type Screen } from '@/global/screens'

const mail = {
  component: () => import('./inbox/messages.vue'),
  page: 'mail',
  history: { title: 'Mail', isRoot: true },
} satisfies Partial<Screen>

const compose = { component: () => import('./write/compose.vue'), history: false } satisfies Partial<Screen>

export default definePackage({
  name: 'message',
  counter: {
    stat: 'totalMessage',
    label: 'Messages',
    icon: mailOutline,
    list: () => import('./inbox/latest-mail.vue'),
  },
  screens: [
    { path: '/messages', props: { filter: 'inbox' }, ...mail },
    { path: '/messages/sent', props: { filter: 'sent' }, ...mail },
    { path: '/messages/add', ...compose },
    {
      // An address without a name must still end with a slash. Otherwise an address of the next path, such as
      // "/messages/add/vtbusinesspages/4/3", would match this one, with "3" as the name.
      path: '/messages/add/:sItemType/:iItemId/:sName(.*)',
      sample: '/messages/add/user/2/Ana%20Prado',
      ...compose,
    },
    {
      path: '/messages/add/:sModule/:iModuleItemId/:iItemId/:sName(.*)',
      sample: '/messages/add/vtbusinesspages/4/3/Marco%20Bellini',
      ...compose,
    },
    {
      path: '/message/:id',
      alias: '/messages_conversation/:id',
      sample: '/message/61',
      component: () => import('./thread/conversation-page.vue'),
    },
    {
      path: '/message/:id/reply',
      sample: '/message/61/reply',
      component: () => import('./write/reply.vue'),
      history: false,
    },
  ],
})
