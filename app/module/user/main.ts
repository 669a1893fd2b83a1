import { readerOutline, shieldCheckmarkOutline } from 'ionicons/icons'
import { definePackage } from '@/global/screens'
import edit from './edit/screens'
import info from './info/screens'
import people from './people/screens'
import profile from './profile/screens'

export default definePackage({
  name: 'user',
  feed: () => import('./feed'),
  menu: [
    { label: 'Privacy', icon: shieldCheckmarkOutline, address: '#/app/privacy', isLast: true },
    { label: 'Terms of Service', icon: readerOutline, address: '#/app/term-service', isLast: true },
  ],
  screens: [...edit, ...info, ...people, ...profile],
})
