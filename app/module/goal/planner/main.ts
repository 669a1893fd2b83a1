import { calendarOutline } from 'ionicons/icons'
import { definePackage } from '@/global/screens'
import screens from './screens'

/** Apart from the other goal screens: every day begins here, and nothing else has to come first. */
export default definePackage({
  name: 'goal',
  menu: [{ label: 'Weekly Planner', icon: calendarOutline, address: '#/app/goals', isFirst: true }],
  screens,
})
