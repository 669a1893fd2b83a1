import type { Screen } from '@/global/screens'

const posts = () => import('./posts.vue')

export default [
  { name: 'userProfile', path: '/user/:iUserId', sample: '/user/6', component: () => import('./profile.vue') },
  {
    name: 'userProfileArticle',
    path: '/user/profile/article/:iUserId',
    sample: '/user/profile/article/1',
    component: posts,
    props: { sType: 'article' },
    history: { title: 'Profile' },
    page: 'memberPosts',
  },
  {
    name: 'userProfilePhoto',
    path: '/user/profile/photo/:iUserId',
    sample: '/user/profile/photo/6',
    component: posts,
    props: { sType: 'photo' },
    history: { title: 'Profile' },
    page: 'memberPosts',
  },
  {
    name: 'userProfileFromNav',
    path: '/user-from-nav/:iUserId',
    sample: '/user-from-nav/1',
    component: () => import('./profile.vue'),
    history: { isRoot: true },
  },
  { name: 'userAbout', path: '/user_about/:iUserId', sample: '/user_about/6', component: () => import('./about.vue') },
  {
    name: 'userFriends',
    path: '/user_friends/:iUserId',
    sample: '/user_friends/6',
    component: () => import('./friends.vue'),
  },
  {
    name: 'userMutualFriends',
    path: '/user_mutual_friends/:iUserId',
    sample: '/user_mutual_friends/6',
    component: () => import('./mutual-friends.vue'),
  },
] satisfies Screen[] as Screen[]
