import { definePackage } from '@/global/screens'

export default definePackage({ name: 'notification' })
