import { imagesOutline } from 'ionicons/icons'
import { definePackage } from '@/global/screens'
import screens from './screens'

export default definePackage({
  name: 'photo',
  feed: () => import('./feed'),
  message: () => import('./message'),
  menu: [{ label: 'Photos', icon: imagesOutline, address: '#/app/photos', permission: 'album.view' }],
  screens,
})
