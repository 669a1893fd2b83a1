import { defineScreens, type Screen } from '@/global/screens'

const getMemberPostsScreen = (sType: string, sampleUserId: number): Screen => ({
  path: `/user/profile/${sType}/:iUserId`,
  sample: `/user/profile/${sType}/${sampleUserId}`,
  component: () => import('./post/posts.vue'),
  props: { sType },
  history: { title: 'Profile' },
  page: 'memberPosts',
})

export default defineScreens([
  { path: '/user/:iUserId', sample: '/user/6', component: () => import('./profile-page.vue') },
  getMemberPostsScreen('article', 1),
  getMemberPostsScreen('photo', 6),
  {
    path: '/user-from-nav/:iUserId',
    sample: '/user-from-nav/1',
    component: () => import('./profile-page.vue'),
    history: { isRoot: true },
  },
  { path: '/user_about/:iUserId', sample: '/user_about/6', component: () => import('./about/about-page.vue') },
  { path: '/user_friends/:iUserId', sample: '/user_friends/6', component: () => import('./friends.vue') },
  {
    path: '/user_mutual_friends/:iUserId',
    sample: '/user_mutual_friends/6',
    component: () => import('./mutual-friends.vue'),
  },
])
