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
    (isLiked: boolean): Handler =>
    ({ data, me }) => {
      for (const kind of ['like', 'dislike'] as const) find(data, kind).delete(me.iUserId)
      if (isLiked) find(data, 'like').add(me.iUserId)
    }

  return {
    requests: {
      'like/listalllikes': list('like'),
      'like/listalldislikes': list('dislike'),
      'like/like': react(true),
      'like/unlike': react(false),
    },
  }
}

export default like
