import { checkmarkDoneCircleOutline } from 'ionicons/icons'
import { definePackage } from '@/global/screens'
import screens from './screens'

/** Apart from the other goal screens, so that the screen with which every day begins waits for none of them. */
export default definePackage({
  name: 'goal',
  menu: [{ label: 'Weekly Planner', icon: checkmarkDoneCircleOutline, address: '#/app/goals', isFirst: true }],
  screens,
})
