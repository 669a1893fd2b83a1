import { toPerson } from './content/members.ts'
import type { SitePart } from './site.ts'

const like: SitePart = site => {
  const people = () => site.members.map(member => ({ user: toPerson(member) }))

  return {
    requests: {
      'like/listalllikes': () => people().slice(1),
      'like/listalldislikes': () => people().slice(-1),
      'like/like': () => ({}),
      'like/unlike': () => ({}),
      'like/dislike': () => ({}),
      'like/removedislike': () => ({}),
    },
  }
}

export default like
