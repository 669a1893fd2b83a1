import { definePackage } from '@/global/screens'
import screens from './screens'

export default definePackage({ name: 'habit', profile: () => import('./profile'), screens })
