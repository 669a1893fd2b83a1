import { gather } from '@/global/screens'
import { mapByType, type Card } from '@/module/activity/feed-tables'

declare module '@/global/screens' {
  interface Package {
    /**
     * Loads the cards that show the package's items as attachments of messages. An attachment has other fields than a post in
     * the feed: `sTitle`, `sDescription`, the picture `sUrl`, and `iId`.
     */
    message?: () => Promise<{ default: Card[] }>
  }
}

/** Returns the cards by the type of attachment, or undefined until they have loaded. */
export const getCards = gather(
  ({ message }) => message,
  files => mapByType(files.flat()),
)
