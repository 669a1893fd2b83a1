import { definePackage } from '@/global/screens'

export default definePackage({ name: 'location', feed: () => import('./feed') })
