import { personCircleOutline } from 'ionicons/icons'
import { definePackage } from '@/global/screens'

export default definePackage({
  name: 'member',
  menu: [{ label: 'Members', icon: personCircleOutline, address: '#/app/members' }],
  screens: [
    {
      path: '/members',
      component: () => import('./members.vue'),
      history: { title: 'Members', isRoot: true },
    },
  ],
})
