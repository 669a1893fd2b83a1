import type { FeedTables } from '@/module/activity/feed-tables'
import type { Link, Post } from '@/module/activity/post/post'
import { toArticleAddress, toTopicAddress } from './address'

/** The title "article" isn't translated, because the site uses this word in every language. */
const getArticleLink = (post: Post): Link => ({ title: 'article', url: toArticleAddress(post.getThing('item').id) })

const getTopicLink = (post: Post): Link => {
  const { channel_id, channel_title } = post.getParam()
  return { title: channel_title, url: toTopicAddress(channel_id) }
}
const hasTopic = (post: Post) => !!post.getParam().channel_id && !!post.getParam().channel_title

export default {
  headlines: [
    {
      types: ['channel_post_new_v2'],
      says: ['%s published a new %s in %s', 'poster', getArticleLink, getTopicLink],
      when: hasTopic,
      isBare: true,
    },
    {
      types: ['channel_clipboard_new_v2'],
      says: ['%s posted a new %s in %s', 'poster', getArticleLink, getTopicLink],
      when: hasTopic,
    },
  ],
  cards: [
    {
      types: ['channel_post'],
      url: ({ iId }) => toArticleAddress(iId),
      picture: 'sFullPhotoUrl',
      limit: 150,
      isEach: true,
    },
  ],
} satisfies FeedTables
