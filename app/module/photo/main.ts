import { imagesOutline } from 'ionicons/icons'
import { definePackage } from '@/global/screens'
import { pictureTapped } from '@/global/ui/text/picture-tapped'
import screens from './screens'
import { showPicture } from './viewer/show-photo'

pictureTapped.add(src => void showPicture(src))

export default definePackage({
  name: 'photo',
  feed: () => import('./feed'),
  message: () => import('./message'),
  menu: [{ label: 'Photos', icon: imagesOutline, address: '#/app/photos', permission: 'album.view' }],
  screens,
})
