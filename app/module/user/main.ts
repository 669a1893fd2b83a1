import { definePackage } from '@/global/screens'
import edit from './edit/screens'
import entry from './entry/screens'
import info from './info/screens'
import people from './people/screens'

export default definePackage({
  name: 'user',
  // "/user/landing" stands before the profiles, whose address would fit as well.
  screens: [...entry, ...edit, ...info, ...people],
})
