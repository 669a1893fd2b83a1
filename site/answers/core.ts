import { german } from '../content/german.ts'
import type { SitePart } from '../site.ts'

const core: SitePart = site => ({
  open: {
    'core/phrases': ({ language }) => (language === 'de' ? german : {}),
  },
  requests: {
    'core/allows': () => site.allowed,
    'core/settings': () => site.settings,
    'report/add': () => ({ message: 'Thank you. We will look at it.' }),
  },
})

export default core
