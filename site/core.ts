import type { SitePart } from './site.ts'

const core: SitePart = site => ({
  requests: {
    'core/allows': () => site.allowed,
  },
})

export default core
