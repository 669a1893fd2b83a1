import { type Reaction, reactionsOf } from '../content/likes.ts'
import { toPerson } from '../content/members.ts'
import type { Handler, SitePart } from '../site.ts'

const like: SitePart = site => {
  const find = reactionsOf(site)
  const createListHandler =
    (reaction: Reaction): Handler =>
    ({ data }) =>
      [...find(data, reaction)].map(id => ({ user: toPerson(site.member(id)!) }))
  const createReactionHandler =
    (reaction?: Reaction): Handler =>
    ({ data, me }) => {
      for (const kind of ['like', 'dislike'] as const) find(data, kind).delete(me.iUserId)
      if (reaction) find(data, reaction).add(me.iUserId)
    }

  return {
    requests: {
      'like/listalllikes': createListHandler('like'),
      'like/listalldislikes': createListHandler('dislike'),
      'like/like': createReactionHandler('like'),
      'like/unlike': createReactionHandler(),
      'like/dislike': createReactionHandler('dislike'),
      'like/removedislike': createReactionHandler(),
    },
  }
}

export default like
