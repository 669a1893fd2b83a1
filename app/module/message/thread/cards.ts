import { gather } from '@/global/screens'
import { mapByType, type Card } from '@/module/activity/feed-tables'

declare module '@/global/screens' {
  interface Package {
    /**
     * Loads the cards with which the package's items are drawn as attachments of messages. There they have other fields than
     * in the feed: `sTitle`, `sDescription`, the picture `sUrl`, and `iId`.
     */
    message?: () => Promise<{ default: Card[] }>
  }
}

export const getCards = gather(
  ({ message }) => message,
  files => mapByType(files.flat()),
)
