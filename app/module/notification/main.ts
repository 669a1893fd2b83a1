import { notificationsOutline } from 'ionicons/icons'
import { definePackage } from '@/global/screens'

export default definePackage({
  name: 'notification',
  counter: {
    stat: 'totalNotification',
    label: 'Notifications',
    icon: notificationsOutline,
    list: () => import('./notification-list.vue'),
  },
})
