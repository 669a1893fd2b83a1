import { peopleOutline } from 'ionicons/icons'
import { definePackage } from '@/global/screens'

export default definePackage({
  name: 'request',
  counter: {
    stat: 'totalRequest',
    label: 'Friend requests',
    icon: peopleOutline,
    list: () => import('./friend-requests.vue'),
  },
})
