import type { Screen } from '@/global/screens'

const picture = () => import('./edit-picture.vue')

export default [
  { name: 'userEditAvatar', path: '/user/edit-avatar/:iUserId', component: picture, history: false },
  {
    name: 'userEditCover',
    path: '/user/edit-cover/:iUserId',
    component: picture,
    props: { isCover: true },
    history: false,
  },
  {
    name: 'userEditInfo',
    path: '/user/edit-info/:iUserId',
    component: () => import('./edit-info.vue'),
    history: false,
  },
] satisfies Screen[] as Screen[]
