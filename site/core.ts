import type { SitePart } from './site.ts'

const core: SitePart = () => ({
  requests: {
    'core/allows': () => ({ 'album.view': 1, 'video.view': 1 }),
    'notification/update': () => ({ iNumberOfFriendRequest: 0, iNumberOfMessage: 0, iNumberNotification: 0 }),
  },
})

export default core
