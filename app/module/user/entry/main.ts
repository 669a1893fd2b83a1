import { definePackage } from '@/global/screens'
import screens from './screens'

/** Apart from the other screens of members: nobody waits for all packages to see the first button. */
export default definePackage({ name: 'user', screens })
