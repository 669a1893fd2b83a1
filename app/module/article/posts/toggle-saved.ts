import type { BaseController } from '@/global/base/base-controller'
import type { ChannelPost } from './channel-post'

/** Saves a post for later, or removes a saved one, after asking the member. Returns true once the site has done it. */
export async function toggleSaved(screen: BaseController, post: ChannelPost): Promise<boolean> {
  const wasSaved = post.isSaved()
  const api = wasSaved ? 'goal/postRemove' : 'goal/postSave'
  const ask = wasSaved
    ? 'Are you sure that you want to remove this post?'
    : 'Are you sure that you want to save this post?'
  const reply = await screen.send(api, { iInsightId: post.getId() }, { ask })
  if (reply) post.is_save = !wasSaved
  return !!reply
}
