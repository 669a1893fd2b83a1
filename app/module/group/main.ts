import { peopleCircleOutline } from 'ionicons/icons'
import { definePackage, type Screen } from '@/global/screens'
import { groupBoard } from '@/module/topic/boards'
import { getBoardScreens } from '@/module/topic/screens'

const home = {
  component: () => import('./groups.vue'),
  page: 'groups',
  permission: 'group.view',
  history: { title: 'Groups', isRoot: true },
} satisfies Partial<Screen>

const form = { component: () => import('./group-form'), history: false } satisfies Partial<Screen>

/** A tab of a group's page. Its address begins with `path`, followed by the group's id and perhaps an `end`. */
const getTabScreen = (path: string, tab?: string, end = ''): Screen => ({
  path: `/${path}/:iGroupId${end}`,
  sample: `/${path}/42${end}`,
  component: () => import('./group-page.vue'),
  page: 'group',
  permission: 'group.view',
  props: { tab },
})

export default definePackage({
  name: 'group',
  feed: () => import('./feed'),
  menu: [{ label: 'Groups', icon: peopleCircleOutline, address: '#/app/groups', permission: 'group.view' }],
  screens: [
    { path: '/groups', ...home },
    { path: '/groups/my', props: { isMine: true }, ...home },
    { path: '/groups/add', ...form },
    { path: '/groups/edit/:iGroupId', sample: '/groups/edit/42', ...form },
    { ...getTabScreen('group', 'info'), alias: '/advgroup/:iGroupId' },
    getTabScreen('group_activity', 'activity'),
    {
      ...getTabScreen('group_members'),
      // `sView` may be empty.
      path: '/group_members/:iGroupId/:sView(.*)',
      sample: '/group_members/42/guest',
    },
    getTabScreen('group_photos', 'photos'),
    getTabScreen('group_topics', 'topics'),
    getTabScreen('group_events', 'events'),
    getTabScreen('group_vtmusic', 'song', '/song'),
    getTabScreen('group_vtmusic', 'album', '/album'),
    {
      path: '/group_uploadphoto/:iGroupId',
      sample: '/group_uploadphoto/42',
      component: () => import('./add-photos'),
      history: false,
    },
    ...getBoardScreens(groupBoard, { iParentId: 42, iTopicId: 42004, iPostId: 42004005 }),
  ],
})
