import { german } from '../content/german.ts'
import type { SitePart } from '../site.ts'

/**
 * The menu of the site's web pages, for builds with `VITE_SITE_MENU`. The app has to leave out two of its entries: it has no
 * screen for the shop, and the address of "Log out" would end the session.
 */
const menu = [
  { type: 'item', icon: 'feed', label: 'What&#039;s new', path: 'app/newsfeed' },
  { type: 'item', icon: 'calendar', label: 'My week', path: 'app/goals' },
  { type: 'devider', icon: '', label: '', path: '' },
  { type: 'item', icon: 'cart', label: 'Shop', path: 'app/shop' },
  { type: 'devider', icon: '', label: '', path: '' },
  { type: 'item', icon: 'group', label: 'Groups', path: 'app/groups' },
  { type: 'item', icon: 'exit', label: 'Log out', path: 'app/signup' },
]

const core: SitePart = site => ({
  open: {
    'core/phrases': ({ language }) => (language === 'de' ? german : {}),
  },
  requests: {
    'core/allows': () => site.allowed,
    'core/settings': () => site.settings,
    'core/left_nav': () => menu,
    'core/css_build_number': () => 3,
    'report/add': () => ({ message: 'Thank you. We will look at it.' }),
  },
})

export default core
