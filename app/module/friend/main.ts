import { peopleOutline } from 'ionicons/icons'
import { definePackage } from '@/global/screens'

export default definePackage({
  name: 'friend',
  feed: () => import('./feed'),
  menu: [{ label: 'Friends', icon: peopleOutline, address: '#/app/friends' }],
  screens: [
    {
      path: '/friends',
      component: () => import('./friends.vue'),
      history: { title: 'Friends', isRoot: true },
    },
  ],
})
