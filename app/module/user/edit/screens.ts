import { defineScreens } from '@/global/screens'

const importPictureEditor = () => import('./edit-picture.vue')

export default defineScreens([
  {
    path: '/user/edit-avatar/:iUserId',
    sample: '/user/edit-avatar/1',
    component: importPictureEditor,
    history: false,
  },
  {
    path: '/user/edit-cover/:iUserId',
    sample: '/user/edit-cover/1',
    component: importPictureEditor,
    props: { isCover: true },
    history: false,
  },
  {
    path: '/user/edit-info/:iUserId',
    sample: '/user/edit-info/1',
    component: () => import('./edit-info'),
    history: false,
  },
  { path: '/user_habit/add', component: () => import('./add-habit'), history: false },
])
