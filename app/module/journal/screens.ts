import { defineScreens } from '@/global/screens'

export default defineScreens([
  { path: '/goal/journals', component: () => import('./journal.vue') },
  {
    path: '/goal/journal/detail/:iJournalId',
    sample: '/goal/journal/detail/502',
    component: () => import('./entry-page.vue'),
  },
  {
    path: '/goal/journal/add/question/:iId',
    sample: '/goal/journal/add/question/2',
    component: () => import('./add-answer'),
    history: false,
  },
  { path: '/goal/journal/add', component: () => import('./add-entry'), history: false },
  {
    path: '/goal/journal/edit/:iJournalId',
    sample: '/goal/journal/edit/502',
    component: () => import('./edit-entry'),
    history: false,
  },
  {
    path: '/goal/journal/comment/:iJournalId',
    sample: '/goal/journal/comment/502',
    component: () => import('./entry-comments.vue'),
    history: false,
  },
])
