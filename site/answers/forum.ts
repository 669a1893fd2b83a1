import { topicBoardOf } from '../content/discussions.ts'
import { forumCategories } from '../content/forums.ts'
import { requireItem, type SitePart } from '../site.ts'

const forums = forumCategories.flatMap(({ forums }) => forums)

/** The list of forums. `topic.ts` handles their topics and posts, as it does for groups. */
const forum: SitePart = site => {
  const board = topicBoardOf(site, 'forum')
  const serializeForum = ({ id, title, description }: (typeof forums)[number]) => {
    const topics = board.topicsOf(id)
    return {
      iForumId: id,
      sForumTitle: title,
      sDescription: description,
      iTopicCount: topics.length,
      iPostCount: topics.reduce((sum, { posts }) => sum + posts.length, 0),
    }
  }
  return {
    allows: ['forum.view', 'forum.topic.create', 'forum.post.create', 'forum.post.edit'],
    requests: {
      'forum/get': () =>
        forumCategories.map(({ id, title, forums }) => ({
          iCategoryId: id,
          sTitle: title,
          iForumCount: forums.length,
          aForums: forums.map(serializeForum),
        })),
      'forum/info': requireItem(({ iForumId }) => forums.find(({ id }) => id === Number(iForumId)))(serializeForum),
    },
  }
}

export default forum
