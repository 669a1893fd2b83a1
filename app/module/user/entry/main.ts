import { definePackage } from '@/global/screens'
import screens from './screens'

/** The screens before the sign-in. They're a package of their own, so that they show before all others have loaded. */
export default definePackage({ name: 'user', screens })
