import type { SitePart } from './site.ts'

const core: SitePart = () => ({
  requests: {
    'core/allows': () => ({ 'album.view': 1, 'video.view': 1 }),
  },
})

export default core
