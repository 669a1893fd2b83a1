import type { BaseController } from '@/global/base/base-controller'
import { t } from '@/global/language/language'
import type { ChannelPost } from './channel-post'

/** Saves a post for later, or removes a saved one. Answers whether the site has done it. */
export async function savePost(screen: BaseController, post: ChannelPost): Promise<boolean> {
  const isSaved = post.isSaved()
  const reply = await screen.send(
    isSaved ? 'goal/postRemove' : 'goal/postSave',
    { iInsightId: post.getId() },
    {
      ask: isSaved
        ? t('Are you sure that you want to remove this post?')
        : t('Are you sure that you want to save this post?'),
    },
  )
  if (reply) post.is_save = !isSaved
  return !!reply
}
