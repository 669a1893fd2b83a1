import { definePackage } from '@/global/screens'
import screens from './screens'

/** The screens before the sign-in. As a package of their own, they can show before the other packages have loaded. */
export default definePackage({ name: 'user', screens })
