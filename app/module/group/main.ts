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

/** The tabs of a group's page, by the names that their addresses begin with, and some end with. */
const getTab = (name: string, path: string, tab?: string, end = ''): Screen => ({
  name,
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
    { name: 'GroupHomeBrowse', path: '/groups', ...home },
    { name: 'GroupHomeMy', path: '/groups/my', props: { isMine: true }, ...home },
    { name: 'GroupAdd', path: '/groups/add', ...form },
    { name: 'GroupEdit', path: '/groups/edit/:iGroupId', sample: '/groups/edit/42', ...form },
    getTab('groupDetailInfo', 'group', 'info'),
    getTab('groupAdvDetailInfo', 'advgroup', 'info'),
    getTab('groupDetailActivity', 'group_activity', 'activity'),
    {
      ...getTab('groupDetailMember', 'group_members'),
      path: '/group_members/:iGroupId/:sView(.*)',
      sample: '/group_members/42/guest',
    },
    getTab('groupDetailPhoto', 'group_photos', 'photos'),
    getTab('groupDetailDiscussion', 'group_topics', 'topics'),
    getTab('groupDetailEvent', 'group_events', 'events'),
    getTab('groupDetailVtmusicSong', 'group_vtmusic', 'song', '/song'),
    getTab('groupDetailVtmusicAlbum', 'group_vtmusic', 'album', '/album'),
    {
      name: 'groupDetailUploadPhoto',
      path: '/group_uploadphoto/:iGroupId',
      sample: '/group_uploadphoto/42',
      component: () => import('./add-photos'),
      history: false,
    },
    ...getBoardScreens(groupBoard, { iParentId: 42, iTopicId: 42004, iPostId: 42004005 }),
  ],
})
