import type { Screen } from '@/global/screens'

export default [
  { name: 'Transformation', path: '/transformation', component: () => import('./chapters.vue') },
  {
    name: 'TransformationtDetail',
    path: '/transformation/:iId',
    sample: '/transformation/951',
    component: () => import('./chapter.vue'),
  },
  {
    // Nobody has answered yet where the last id is missing.
    name: 'TransformationEdit',
    path: '/transformation/edit/:iSelf/:iJournalId?',
    sample: '/transformation/edit/951',
    component: () => import('./answer'),
    history: false,
  },
] satisfies Screen[] as Screen[]
