import { type English, t } from '@/global/language/language'
import { toAddress } from '@/global/navigation/address'
import { plainText } from '@/global/text/markup'
import type { Link, Post } from '@/module/activity/post/post'
import type { FeedTables } from '@/module/activity/feed-tables'

function getSharedItemLink(post: Post): Link {
  const [attachment] = post.getAttachments()
  return {
    // The type is an English word such as "photo", which the site's phrases translate.
    title: t((plainText(post.getParam().type) || 'item') as English),
    url: attachment && toAddress(attachment.sModelType, attachment.iId),
  }
}

export default {
  headlines: [
    {
      types: ['network_join'],
      says: ['%s joined the network %s', 'poster', post => ({ title: post.getThing('item').title })],
    },
    { types: ['share'], says: ["%1$s shared %2$s's %3$s", 'poster', 'item', getSharedItemLink] },
  ],
  cards: [{ types: ['core_link'], url: link => link.sHref, picture: 'sFullPhotoUrl', note: 'sOriginalHostName' }],
} satisfies FeedTables
