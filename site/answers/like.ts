import { type Reaction, reactionsOf } from '../content/likes.ts'
import { toPerson } from '../content/members.ts'
import type { Handler, SitePart } from '../site.ts'

const like: SitePart = site => {
  const find = reactionsOf(site)
  const list =
    (reaction: Reaction): Handler =>
    ({ data }) =>
      [...find(data, reaction)].map(id => ({ user: toPerson(site.member(id)!) }))
  const react =
    (reaction?: Reaction): Handler =>
    ({ data, me }) => {
      for (const kind of ['like', 'dislike'] as const) find(data, kind).delete(me.iUserId)
      if (reaction) find(data, reaction).add(me.iUserId)
    }

  return {
    requests: {
      'like/listalllikes': list('like'),
      'like/listalldislikes': list('dislike'),
      'like/like': react('like'),
      'like/unlike': react(),
      'like/dislike': react('dislike'),
      'like/removedislike': react(),
    },
  }
}

export default like
