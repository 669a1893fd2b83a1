import { defineScreens } from '@/global/screens'

export default defineScreens([
  { path: '/transformation', component: () => import('./chapters.vue') },
  {
    path: '/transformation/:iId',
    sample: '/transformation/951',
    component: () => import('./chapter-page.vue'),
  },
  {
    // `iJournalId` is missing as long as the question has no answer.
    path: '/transformation/edit/:iSelf/:iJournalId?',
    sample: '/transformation/edit/951',
    component: () => import('./answer-form'),
    history: false,
  },
])
