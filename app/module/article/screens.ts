import { defineScreens } from '@/global/screens'

export default defineScreens([
  {
    path: '/articles',
    component: () => import('./articles.vue'),
    history: { title: 'Articles' },
  },
  {
    path: '/goal/insight/:iInsightId',
    sample: '/goal/insight/40',
    component: () => import('./article-page.vue'),
    history: { title: 'Post' },
  },
  {
    path: '/goal/insight/edit/:iInsightId',
    sample: '/goal/insight/edit/34',
    component: () => import('./edit-article'),
    history: false,
  },
  {
    path: '/goal/articles',
    component: () => import('./saved-articles.vue'),
    history: { title: 'Saved Articles' },
  },
])
