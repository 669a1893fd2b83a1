import { chatboxOutline } from 'ionicons/icons'
import { definePackage } from '@/global/screens'
import { forumBoard } from '@/module/topic/boards'
import { getBoardScreens } from '@/module/topic/screens'

export default definePackage({
  name: 'forum',
  feed: () => import('./feed'),
  menu: [{ label: 'Forums', icon: chatboxOutline, address: '#/app/forums', permission: 'forum.view' }],
  screens: [
    {
      path: '/forums',
      component: () => import('./forums.vue'),
      permission: 'forum.view',
      history: { title: 'Forums', isRoot: true },
    },
    {
      path: '/forum/:iForumId',
      sample: '/forum/51',
      component: () => import('./forum-page.vue'),
      permission: 'forum.view',
    },
    ...getBoardScreens(forumBoard, { iParentId: 51, iTopicId: 51004, iPostId: 51004005 }),
  ],
})
