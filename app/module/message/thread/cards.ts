import { gather } from '@/global/screens'
import { byType, type Card } from '@/module/activity/feed-tables'

declare module '@/global/screens' {
  interface Package {
    /**
     * The file with how its things are drawn where they go along with a message. Their fields aren't those of the feed:
     * `sTitle`, `sDescription`, the picture `sUrl`, and `iId`.
     */
    message?: () => Promise<{ default: Card[] }>
  }
}

export const getCards = gather(
  ({ message }) => message,
  files => byType(files.flat()),
)
