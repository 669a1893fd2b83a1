import { makeComment, serializeComment, threadsOf } from '../content/comments.ts'
import { now } from '../content/days.ts'
import { getPageAfter, refuse, type SitePart, toMarkup } from '../site.ts'

const comment: SitePart = site => {
  const threads = threadsOf(site)

  return {
    requests: {
      'comment/listallcomments': ({ data }) => {
        const thread = threads.find(data)
        const isLast = ({ iCommentId }: (typeof thread)[number]) => iCommentId === Number(data.iLastCommentIdViewed)
        return getPageAfter(thread, isLast, data.iAmountOfComment).map(comment => serializeComment(site, comment))
      },
      'comment/add': ({ data, me }) => {
        const row = makeComment(site, me, toMarkup(data.sText), now())
        threads.find(data).push(row)
        return serializeComment(site, row)
      },
      'comment/remove': ({ data }) => {
        for (const thread of threads.all()) {
          const index = thread.findIndex(row => row.iCommentId === Number(data.iItemId))
          if (index >= 0) return void thread.splice(index, 1)
        }
        return refuse('This comment is gone.')
      },
    },
  }
}

export default comment
