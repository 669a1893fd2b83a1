import type { Screen } from '@/global/screens'

export default [
  { path: '/transformation', component: () => import('./chapters.vue') },
  {
    path: '/transformation/:iId',
    sample: '/transformation/951',
    component: () => import('./chapter-page.vue'),
  },
  {
    // Without the last id the question has no answer yet.
    path: '/transformation/edit/:iSelf/:iJournalId?',
    sample: '/transformation/edit/951',
    component: () => import('./answer-form'),
    history: false,
  },
] satisfies Screen[] as Screen[]
