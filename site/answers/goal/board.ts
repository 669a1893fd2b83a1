import {
  makeBoardPost,
  makeVisionBoardPosts,
  quoteCategories,
  quotesOf,
  type SiteBoardPost,
} from '../../content/boards.ts'
import { forSampleMember } from '../../content/per-site.ts'
import { savedOf } from '../../content/saved.ts'
import { type Call, getPage, type Handler, isFound, requireItem, type SitePart, toMarkup } from '../../site.ts'

const board: SitePart = site => {
  const board = forSampleMember(site, makeVisionBoardPosts())
  const quotes = quotesOf(site)
  const saved = savedOf(site)

  const createBoardPostHandler = (posts: SiteBoardPost[]) =>
    requireItem(({ iBoardId, iClipboardId = iBoardId }) => posts.find(({ id }) => id === Number(iClipboardId)))(
      post => ({
        ...post,
        is_save: saved.has(post.id),
      }),
    )
  const createAddHandler =
    (posts: SiteBoardPost[]): Handler =>
    ({ data, files }) => {
      const [{ name, url }] = files as [Call['files'][number]]
      // If the member hasn't entered a title, the app sends the name of the file.
      const title = data.sTitle === name ? '' : toMarkup(data.sTitle)
      const post = { photo: url, title, caption: toMarkup(data.sCaption) }
      posts.unshift(makeBoardPost(site.newId(), post))
    }

  return {
    requests: {
      'goal/boardFetch': ({ data }) => getPage(board, data.iPage, data.iLimit),
      'goal/boardItem': createBoardPostHandler(board),
      'goal/boardAdd': createAddHandler(board),

      'goal/clipboardCate': () => quoteCategories,
      'goal/clipboardFetch': ({ data: { sSearch, iChannelId, sType, iPage, iLimit } }) => {
        const found = quotes.filter(
          quote => isFound(sSearch, quote.title) && (!Number(iChannelId) || quote.iChannelId === Number(iChannelId)),
        )
        if (sType === 'popular') found.sort((a, b) => b.like_count - a.like_count)
        return getPage(found, iPage, iLimit)
      },
      'goal/clipboardItem': createBoardPostHandler(quotes),
      'goal/clipboardAdd': createAddHandler(quotes),

      'goal/postSave': ({ data }) => void saved.add(Number(data.iInsightId)),
      'goal/postRemove': ({ data }) => void saved.delete(Number(data.iInsightId)),
    },
  }
}

export default board
