import { checkmarkDoneCircleOutline } from 'ionicons/icons'
import { definePackage } from '@/global/screens'
import screens from './screens'

/** A package of its own, because it's the app's first screen: it must not wait for the other goal screens to load. */
export default definePackage({
  name: 'goal',
  menu: [{ label: 'Weekly Planner', icon: checkmarkDoneCircleOutline, address: '#/app/goals', isFirst: true }],
  screens,
})
