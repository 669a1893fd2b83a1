import type { Screen } from '@/global/screens'

export default [
  {
    name: 'GoalArticleBrowse',
    path: '/articles',
    component: () => import('./articles.vue'),
    history: { title: 'Articles' },
  },
  {
    name: 'GoalInsightDetail',
    path: '/goal/insight/:iInsightId',
    sample: '/goal/insight/40',
    component: () => import('./article-page.vue'),
    history: { title: 'Post' },
  },
  {
    name: 'GoalInsightEdit',
    path: '/goal/insight/edit/:iInsightId',
    sample: '/goal/insight/edit/34',
    component: () => import('./edit-article'),
    history: false,
  },
  {
    name: 'GoalArticle',
    path: '/goal/articles',
    component: () => import('./saved-articles.vue'),
    history: { title: 'Saved Articles' },
  },
] satisfies Screen[] as Screen[]
