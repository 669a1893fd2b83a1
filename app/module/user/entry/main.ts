import { definePackage } from '@/global/screens'
import screens from './screens'

/** A package of its own, so that the first button shows before all other packages are loaded. */
export default definePackage({ name: 'user', screens })
