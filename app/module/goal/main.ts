import { addCircleOutline } from 'ionicons/icons'
import { definePackage } from '@/global/screens'
import board from './board/screens'
import community from './community/screens'
import detail from './detail/screens'
import edit from './edit/screens'
import examination from './examination/screens'
import habit from './habit/screens'
import insight from './insight/screens'
import invite from './invite/screens'
import journal from './journal/screens'
import myGoals from './my-goals/screens'
import partner from './partner/screens'
import plan from './plan/screens'
import progress from './progress/screens'
import quickGoal from './quick-goal/screens'
import rituals from './rituals/screens'
import talk from './discussion/screens'
import team from './team/screens'
import teamMap from './team-map/screens'
import thisWeek from './this-week/screens'
import transformation from './transformation/screens'
import wizard from './wizard/screens'

export default definePackage({
  name: 'goal',
  feed: () => import('./feed'),
  profile: () => import('./profile'),
  menu: [{ label: 'Create New Goal', icon: addCircleOutline, address: '#/app/goal/add', isFirst: true }],
  screens: [
    ...myGoals,
    ...thisWeek,
    ...progress,
    ...rituals,
    ...quickGoal,
    ...wizard,
    ...invite,
    ...plan,
    ...partner,
    ...edit,
    ...examination,
    ...habit,
    ...team,
    ...talk,
    ...teamMap,
    ...journal,
    ...board,
    ...community,
    ...insight,
    ...transformation,
    ...detail,
  ],
})
