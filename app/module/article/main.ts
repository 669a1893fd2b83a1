import { libraryOutline } from 'ionicons/icons'
import { definePackage } from '@/global/screens'
import board from './board/screens'
import inspiration from './inspiration/screens'
import article from './screens'
import transformation from './transformation/screens'

export default definePackage({
  name: 'article',
  feed: () => import('./feed'),
  profile: () => import('./profile'),
  menu: [{ label: 'Articles', icon: libraryOutline, address: '#/app/articles' }],
  screens: [...board, ...article, ...inspiration, ...transformation],
})
