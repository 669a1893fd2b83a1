import type { BaseController } from '@/global/base/base-controller'
import type { ChannelPost } from './channel-post'

/** Saves a post for later, or removes a saved one, after asking the member. Returns true once the site has done it. */
export async function toggleSaved(screen: BaseController, post: ChannelPost): Promise<boolean> {
  const isSaved = post.isSaved()
  const reply = await screen.send(
    isSaved ? 'goal/postRemove' : 'goal/postSave',
    { iInsightId: post.getId() },
    {
      ask: isSaved
        ? 'Are you sure that you want to remove this post?'
        : 'Are you sure that you want to save this post?',
    },
  )
  if (reply) post.is_save = !isSaved
  return !!reply
}
