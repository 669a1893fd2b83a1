import { imagesOutline } from 'ionicons/icons'
import { definePackage } from '@/global/screens'
import { pictureTapped } from '@/global/ui/text/picture-tapped'
import screens from './screens'
import { enlargePicture } from './viewer/show-photo'

// A tap on a picture in any text opens it in the viewer.
pictureTapped.add(src => void enlargePicture(src))

export default definePackage({
  name: 'photo',
  feed: () => import('./feed'),
  message: () => import('./message'),
  menu: [{ label: 'Photos', icon: imagesOutline, address: '#/app/photos', permission: 'album.view' }],
  screens,
})
