import { addCircleOutline, libraryOutline } from 'ionicons/icons'
import { definePackage } from '@/global/screens'
import article from './article/screens'
import board from './board/screens'
import checkpoints from './checkpoints/screens'
import community from './community/screens'
import detail from './detail/screens'
import discussion from './discussion/screens'
import edit from './edit/screens'
import examination from './examination/screens'
import habit from './habit/screens'
import inspiration from './inspiration/screens'
import invite from './invite/screens'
import journal from './journal/screens'
import milestone from './milestone/screens'
import myGoals from './my-goals/screens'
import partner from './partner/screens'
import plan from './plan/screens'
import progress from './progress/screens'
import quickGoal from './quick-goal/screens'
import rituals from './rituals/screens'
import team from './team/screens'
import teamMap from './team-map/screens'
import thisWeek from './this-week/screens'
import transformation from './transformation/screens'
import wizard from './wizard/screens'

export default definePackage({
  name: 'goal',
  feed: () => import('./feed'),
  profile: () => import('./profile'),
  menu: [
    { label: 'Create New Goal', icon: addCircleOutline, address: '#/app/goal/add', isFirst: true },
    { label: 'Articles', icon: libraryOutline, address: '#/app/articles' },
  ],
  screens: [
    ...myGoals,
    ...thisWeek,
    ...progress,
    ...rituals,
    ...checkpoints,
    ...quickGoal,
    ...wizard,
    ...invite,
    ...plan,
    ...partner,
    ...edit,
    ...examination,
    ...habit,
    ...team,
    ...discussion,
    ...teamMap,
    ...journal,
    ...board,
    ...community,
    ...article,
    ...inspiration,
    ...transformation,
    ...milestone,
    ...detail,
  ],
})
