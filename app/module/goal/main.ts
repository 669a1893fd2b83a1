import { addCircleOutline } from 'ionicons/icons'
import { definePackage } from '@/global/screens'
import community from './community/screens'
import detail from './detail/screens'
import discussion from './discussion/screens'
import edit from './edit/screens'
import invite from './invite/screens'
import task from './task/screens'
import myGoals from './my-goals/screens'
import partner from './partner/screens'
import plan from './plan/screens'
import progress from './progress/screens'
import quickGoal from './quick-goal/screens'
import team from './team/screens'
import teamRoadMap from './team-road-map/screens'
import thisWeek from './this-week/screens'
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
    ...quickGoal,
    ...wizard,
    ...invite,
    ...plan,
    ...partner,
    ...edit,
    ...team,
    ...discussion,
    ...teamRoadMap,
    ...community,
    ...task,
    ...detail,
  ],
})
