import type { Screen } from '@/global/screens'

export default [
  { name: 'Transformation', path: '/transformation', component: () => import('./chapters.vue') },
  {
    name: 'TransformationtDetail',
    path: '/transformation/:iId',
    sample: '/transformation/951',
    component: () => import('./chapter-page.vue'),
  },
  {
    // Without the last id the question has no answer yet.
    name: 'TransformationEdit',
    path: '/transformation/edit/:iSelf/:iJournalId?',
    sample: '/transformation/edit/951',
    component: () => import('./answer-form'),
    history: false,
  },
] satisfies Screen[] as Screen[]
