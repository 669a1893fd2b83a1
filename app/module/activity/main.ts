import { newspaperOutline } from 'ionicons/icons'
import { definePackage } from '@/global/screens'

const write = () => import('./write/new-post.vue')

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
      history: { title: 'News Feed' },
    },
    {
      name: 'feed',
      path: '/activity_action/:id',
      sample: '/activity_action/300',
      component: () => import('./post/post-page.vue'),
      history: { title: 'Post' },
    },
    {
      name: 'activityActionIdItemTypeItemId',
      path: '/activity_action/:id/:itemType/:itemId',
      sample: '/activity_action/297/user/1',
      component: () => import('./post/post-page.vue'),
      history: { title: 'Post' },
    },
    { name: 'feedadd', path: '/feed/add/:action', sample: '/feed/add/default', component: write, history: false },
    {
      name: 'feedadditem',
      path: '/feed/add/:action/:itemType/:itemId',
      sample: '/feed/add/default/user/2',
      component: write,
      history: false,
    },
    {
      name: 'feededit',
      // A post that isn't about anything has no type here.
      path: '/feed/edit/:id/:itemType([^/]*)/:itemId',
      sample: '/feed/edit/293//0',
      component: () => import('./write/edit-post.vue'),
      history: false,
    },
  ],
})
