import type { TopicBoard } from './board'

interface TabBoardSettings extends Pick<TopicBoard, 'apiPrefix' | 'parentField' | 'typePrefix' | 'tab'> {
  topicAlias?: string
}

/** Creates the board for something whose page has a tab with the topics, such as a group. */
const createTabBoard = ({ topicAlias, ...board }: TabBoardSettings): TopicBoard => ({
  ...board,
  requests: { topics: 'discussions', newTopic: 'create_topic', editPost: 'edit_post', deletePost: 'delete_post' },
  query: { sView: 'all', iAmount: 5 },
  noMoreText: 'No more topics.',
  screens: {
    topic: { path: `/${board.typePrefix}_topic/:iTopicId`, alias: topicAlias },
    newTopic: { path: `/${board.apiPrefix}_topic_add/:iParentId` },
    reply: { path: `/${board.apiPrefix}_topic_reply/:iTopicId` },
    quote: { path: `/${board.apiPrefix}_topic_quotepost/:iTopicId/:iPostId` },
    editPost: { path: `/${board.apiPrefix}_topic_editpost/:iPostId` },
  },
  forms: { newTopic: 'Post Topic', quote: 'Reply', ticks: { on: true, off: false }, noQuote: null },
})

export const groupBoard = createTabBoard({
  apiPrefix: 'group',
  parentField: 'iGroupId',
  typePrefix: 'group',
  tab: { label: 'Discussions', heading: 'Discussion' },
  topicAlias: '/advgroup_topic/:iTopicId',
})

export const businessBoard = createTabBoard({
  apiPrefix: 'vtbusinesspages',
  parentField: 'iBusinessId',
  typePrefix: 'vtbusinesspages',
  tab: { label: 'Discussions' },
})

export const listingBoard = createTabBoard({
  apiPrefix: 'vtlisting',
  parentField: 'iListingId',
  typePrefix: 'vtlistings',
  tab: { label: 'Discussion' },
})

/** A forum needs no tab for its topics, because its page is the list of them. */
export const forumBoard: TopicBoard = {
  apiPrefix: 'forum',
  parentField: 'iForumId',
  typePrefix: 'forum',
  requests: { topics: 'view_forum', newTopic: 'topic_create', editPost: 'post_edit', deletePost: 'post_delete' },
  query: { iAmountOfTopic: 10 },
  screens: {
    topic: { path: '/forum_topic/:iTopicId', alias: '/vtforum_topic/:iTopicId', permission: 'forum.view' },
    newTopic: { path: '/forum/:iParentId/topics/add', permission: 'forum.topic.create' },
    reply: { path: '/forum_topic/:iTopicId/reply', permission: 'forum.post.create' },
    quote: {
      path: '/forum_topic/:iTopicId/reply/:iPostId',
      permission: 'forum.post.create',
    },
    editPost: { path: '/forum_post/:iPostId/edit', permission: 'forum.post.edit' },
  },
  forms: {
    newTopic: 'New Topic',
    quote: 'Quote',
    beginsWithQuote: true,
    ticks: { on: 1, off: 0 },
    hasPhoto: true,
    opensTopic: true,
  },
}
