import type { Screen } from '@/global/screens'

export default [
  { name: 'GoalJournal', path: '/goal/journals', component: () => import('./journal.vue') },
  {
    name: 'GoalJournalDetail',
    path: '/goal/journal/detail/:iJournalId',
    sample: '/goal/journal/detail/502',
    component: () => import('./entry-page.vue'),
  },
  {
    name: 'GoalJournalAddQuestion',
    path: '/goal/journal/add/question/:iId',
    sample: '/goal/journal/add/question/2',
    component: () => import('./answer-form'),
    history: false,
  },
  { name: 'GoalJournalAdd', path: '/goal/journal/add', component: () => import('./new-entry'), history: false },
  {
    name: 'GoalJournalEdit',
    path: '/goal/journal/edit/:iJournalId',
    sample: '/goal/journal/edit/502',
    component: () => import('./edit-entry'),
    history: false,
  },
  {
    name: 'GoalJournalComment',
    path: '/goal/journal/comment/:iJournalId',
    sample: '/goal/journal/comment/502',
    component: () => import('./entry-comments.vue'),
    history: false,
  },
] satisfies Screen[] as Screen[]
