import { statsChartOutline } from 'ionicons/icons'
import { definePackage, type Screen } from '@/global/screens'

const importPollsPage = () => import('./polls.vue')
const home = {
  permission: 'poll.view',
  history: { title: 'Polls', isRoot: true },
  page: 'polls',
} satisfies Partial<Screen>

export default definePackage({
  name: 'poll',
  feed: () => import('./feed'),
  menu: [{ label: 'Polls', icon: statsChartOutline, address: '#/app/polls', permission: 'poll.view' }],
  screens: [
    { path: '/polls', component: importPollsPage, ...home },
    { path: '/polls/my', component: importPollsPage, props: { isMine: true }, ...home },
    {
      path: '/polls/add',
      component: () => import('./add-poll'),
      permission: 'poll.create',
      history: false,
    },
    {
      path: '/polls/edit/:iPollId',
      sample: '/polls/edit/802',
      component: () => import('./edit-privacy'),
      permission: 'poll.edit',
      history: false,
    },
    {
      path: '/poll/:iPollId',
      sample: '/poll/801',
      component: () => import('./poll-page.vue'),
      permission: 'poll.view',
    },
    {
      path: '/poll/:iPollId/voters',
      sample: '/poll/801/voters',
      component: () => import('./voters.vue'),
      permission: 'poll.view',
    },
  ],
})
