import { type SiteTopic, type SiteTopicPost, topicBoardOf } from '../content/discussions.ts'
import { now } from '../content/days.ts'
import {
  addPrefix,
  type Call,
  drop,
  ensureMarkup,
  getPage,
  type Handler,
  requireItem,
  type Site,
  type SitePart,
  toMarkup,
} from '../site.ts'

/** The names of some requests and fields, which differ between the topics of forums and those of groups or other items. */
interface Settings {
  /** The field with the id of the group, forum or other item that has the topics. */
  parent: string
  /** The field with the number of topics per page. */
  size: string
  topics: string
  newTopic: string
  editPost: string
  deletePost: string
}

const groupSettings = {
  size: 'iAmount',
  topics: 'discussions',
  newTopic: 'create_topic',
  editPost: 'edit_post',
  deletePost: 'delete_post',
}

const boards: Record<string, Settings> = {
  group: { parent: 'iGroupId', ...groupSettings },
  vtbusinesspages: { parent: 'iBusinessId', ...groupSettings },
  vtlisting: { parent: 'iListingId', ...groupSettings },
  forum: {
    parent: 'iForumId',
    size: 'iAmountOfTopic',
    topics: 'view_forum',
    newTopic: 'topic_create',
    editPost: 'post_edit',
    deletePost: 'post_delete',
  },
}

const formatDateTime = (time: number) =>
  new Date(time * 1000).toLocaleString('en-US', { dateStyle: 'medium', timeStyle: 'short' })

function createTopicHandlers(site: Site, parentType: string, settings: Settings): Record<string, Handler> {
  const board = topicBoardOf(site, parentType)
  const withTopic = requireItem(({ iTopicId }) => board.findTopic(iTopicId))
  const withPost = requireItem(({ iPostId }) => board.findPost(iPostId))

  const serializePost = (post: SiteTopicPost, { me }: Call) => {
    const member = site.member(post.by)!
    const isMine = member === me
    return {
      iPostId: post.id,
      iTopicId: post.topic,
      sBody: post.body,
      sCreationDate: formatDateTime(post.time),
      sPhotoUrl: post.photo ?? '',
      aImageUrls: post.photos ?? [],
      iUserId: member.iUserId,
      sFullName: member.sFullName,
      sUserImage: member.imgIcon,
      bCanEditPost: isMine,
      bCanDeletePost: isMine,
    }
  }
  const serializeTopic = (topic: SiteTopic, { me }: Call) => {
    const last = topic.posts.at(-1)
    const { iUserId: id, sFullName: title } = site.member(last?.by) ?? {}
    return {
      iTopicId: topic.id,
      sTitle: topic.title,
      iReplyCount: topic.posts.length - 1,
      iViewCount: topic.views,
      ...(parentType.startsWith('vt') ? { aLastPoster: { id, title } } : { iLastUserId: id, sLastUserName: title }),
      sLastPostedDate: last && formatDateTime(last.time),
      bIsSticky: topic.isSticky ? 1 : 0,
      bIsWatching: topic.watchedBy.has(site.me.iUserId),
      bCanPost: true,
      bCanDelete: topic.posts[0]?.by === me.iUserId,
    }
  }
  const setWatching = ({ watchedBy }: SiteTopic, iWatch: unknown) =>
    Number(iWatch) ? watchedBy.add(site.me.iUserId) : watchedBy.delete(site.me.iUserId)
  const makeTopicPost = ({ data, me, files }: Call, topic: number, quote = ''): SiteTopicPost => ({
    id: board.newId(topic),
    topic,
    by: me.iUserId,
    body: quote + ensureMarkup(data.sBody),
    time: now(),
    photo: files[0]?.url,
  })

  const requests: Record<string, Handler> = {
    [settings.topics]: call => {
      const topics = board.topicsOf(call.data[settings.parent])
      return getPage(topics, call.data.iPage, call.data[settings.size]).map(topic => serializeTopic(topic, call))
    },
    [settings.newTopic]: call => {
      const { data } = call
      const parent = Number(data[settings.parent])
      const id = board.newId(parent)
      board.topicsOf(parent).unshift({
        id,
        parent,
        title: toMarkup(data.sTitle),
        views: 0,
        isSticky: false,
        watchedBy: new Set(Number(data.iWatch) ? [call.me.iUserId] : []),
        posts: [makeTopicPost(call, id)],
      })
      return { iTopicId: id, message: 'Your topic was posted.' }
    },
    topic_info: withTopic(serializeTopic),
    topic_watch: withTopic((topic, { data }) => {
      setWatching(topic, data.iWatch)
      return { message: data.iWatch ? 'You will hear of new replies.' : 'You will hear no more of it.' }
    }),
    topic_delete: withTopic(topic => drop(board.topicsOf(topic.parent), topic)),

    view_topic: withTopic((topic, call) =>
      getPage(topic.posts, call.data.iPage, call.data.iAmountOfPost).map(post => serializePost(post, call)),
    ),
    post_info: withPost(serializePost),
    post_reply: withTopic((topic, call) => {
      const quoted = topic.posts.find(({ id }) => id === Number(call.data.iQuoteId))
      const { sFullName } = site.member(quoted?.by) ?? {}
      topic.posts.push(
        makeTopicPost(call, topic.id, quoted && `<blockquote><b>${sFullName}</b><br />${quoted.body}</blockquote>`),
      )
      setWatching(topic, call.data.iWatch)
      return { message: 'Your reply was posted.' }
    }),
    [settings.editPost]: withPost((post, { data, files }) => {
      post.body = ensureMarkup(data.sBody)
      if (Number(data.iDeletePhoto)) post.photo = undefined
      if (files[0]) post.photo = files[0].url
      return { message: 'Your post was changed.' }
    }),
    [settings.deletePost]: withPost(post => {
      drop(board.findTopic(post.topic)!.posts, post)
      return { message: 'The post was deleted.' }
    }),
  }
  return addPrefix(`${parentType}/`, requests)
}

/** The topics of groups, forums, business pages and listings. Their requests differ only in the names in `boards`. */
const topic: SitePart = site => ({
  requests: Object.assign({}, ...Object.entries(boards).map(([name, board]) => createTopicHandlers(site, name, board))),
})

export default topic
