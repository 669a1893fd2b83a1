import { newspaperOutline } from 'ionicons/icons'
import { definePackage } from '@/global/screens'

export default definePackage({
  name: 'activity',
  feed: () => import('./feed'),
  menu: [{ label: 'News Feed', icon: newspaperOutline, address: '#/app/newsfeed' }],
  screens: [
    {
      name: 'newsfeed',
      path: '/newsfeed',
      component: () => import('./news/news-feed.vue'),
      history: { title: 'News Feed', isRoot: true },
    },
    {
      name: 'newsfeedwhashtag',
      path: '/newsfeed/hashtag/:hashtag',
      sample: '/newsfeed/hashtag/running',
      component: () => import('./news/news-feed.vue'),
      history: { title: 'News Feed', isRoot: true },
    },
    {
      name: 'feed',
      path: '/activity_action/:id',
      sample: '/activity_action/300',
      component: () => import('./post/post-screen.vue'),
    },
    {
      name: 'activityActionIdItemTypeItemId',
      path: '/activity_action/:id/:itemType/:itemId',
      sample: '/activity_action/297/user/1',
      component: () => import('./post/post-screen.vue'),
    },
  ],
})
