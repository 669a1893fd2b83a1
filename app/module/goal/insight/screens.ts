import type { Screen } from '@/global/screens'

export default [
  { name: 'GoalInsight', path: '/goal/insights', component: () => import('./inspiration.vue') },
  {
    name: 'GoalInsightEdit',
    path: '/goal/insight/edit/:iInsightId',
    sample: '/goal/insight/edit/34',
    component: () => import('../article/edit-article'),
    history: false,
  },
  {
    name: 'GoalInsightDetail',
    path: '/goal/insight/:iInsightId',
    sample: '/goal/insight/40',
    component: () => import('../article/article-page.vue'),
    history: { title: 'Post' },
  },
  {
    name: 'GoalChannelInsightList',
    path: '/goal/get-channel-list/:iChannelId',
    sample: '/goal/get-channel-list/101',
    component: () => import('../channel/channel-page.vue'),
  },
  {
    name: 'GoalArticle',
    path: '/goal/articles',
    component: () => import('../article/saved-articles.vue'),
    history: { title: 'Saved Articles' },
  },
] satisfies Screen[] as Screen[]
