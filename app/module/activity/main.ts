import { newspaperOutline } from 'ionicons/icons'
import { definePackage } from '@/global/screens'

const importPostForm = () => import('./write/add-post.vue')

export default definePackage({
  name: 'activity',
  feed: () => import('./feed'),
  menu: [{ label: 'News Feed', icon: newspaperOutline, address: '#/app/newsfeed' }],
  screens: [
    {
      path: '/newsfeed',
      component: () => import('./news/news-feed.vue'),
      history: { title: 'News Feed', isRoot: true },
    },
    {
      path: '/newsfeed/hashtag/:hashtag',
      sample: '/newsfeed/hashtag/running',
      component: () => import('./news/news-feed.vue'),
      history: { title: 'News Feed' },
    },
    {
      path: '/activity_action/:id',
      sample: '/activity_action/300',
      component: () => import('./post/post-page.vue'),
      history: { title: 'Post' },
    },
    {
      path: '/activity_action/:id/:itemType/:itemId',
      sample: '/activity_action/297/user/1',
      component: () => import('./post/post-page.vue'),
      history: { title: 'Post' },
    },
    { path: '/feed/add/:action', sample: '/feed/add/default', component: importPostForm, history: false },
    {
      path: '/feed/add/:action/:itemType/:itemId',
      sample: '/feed/add/default/user/2',
      component: importPostForm,
      history: false,
    },
    {
      // The type is empty for a post that isn't on anybody's wall.
      path: '/feed/edit/:id/:itemType([^/]*)/:itemId',
      sample: '/feed/edit/293//0',
      component: () => import('./write/edit-post.vue'),
      history: false,
    },
  ],
})
