import { defineScreens } from '@/global/screens'

const importEditForm = () => import('./edit-message')
const history = { title: 'Discussion' } as const
const tab = { component: () => import('./discussions.vue'), history, page: 'discussions' }

export default defineScreens([
  { path: '/discussions', props: { type: 'recent' }, ...tab },
  { path: '/discussion/people', props: { type: 'people' }, ...tab },
  { path: '/discussion/groups', props: { type: 'group' }, ...tab },
  {
    path: '/discussion/user/:iId/:sType',
    sample: '/discussion/user/901/goal_team',
    component: () => import('./discussion-page.vue'),
    history,
  },
  {
    path: '/discussion/edit/:iId',
    sample: '/discussion/edit/2018',
    component: importEditForm,
    history: false,
  },
  {
    path: '/checkpoint/:iTeamId/:iId/:sSubject?',
    sample: '/checkpoint/1/51/How%20was%20your%20week%3F',
    component: () => import('./checkpoint-page.vue'),
  },
  {
    path: '/checkpoint_edit/:iId',
    sample: '/checkpoint_edit/2029',
    component: importEditForm,
    props: { isCheckpoint: true },
    history: false,
  },
])
