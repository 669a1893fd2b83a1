import { definePackage } from '@/global/screens'

export default definePackage({
  name: 'friend',
  screens: [
    {
      name: 'browseFriends',
      path: '/friends',
      component: () => import('./friend-browse.vue'),
      history: { title: 'Friends', isRoot: true },
    },
  ],
})
