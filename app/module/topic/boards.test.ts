import { beforeEach, expect, it, vi } from 'vitest'
import { createApp } from 'vue'
import { mockDialogs, mockSite } from '../../../site/testing'
import type { Form } from '@/global/base/form/form'
import { router } from '@/global/navigation/router'
import { businessBoard, forumBoard, groupBoard, listingBoard } from './boards'
import { createTopicList } from './list/topic-list'
import { TopicPost } from './post/topic-post'
import { TopicPostActions } from './post/topic-post-actions'
import { TopicPage } from './topic-page'
import editPost from './write/edit-post'
import newTopic from './write/add-topic'
import reply from './write/add-reply'
import QuotedPost from './write/quoted-post.vue'

/** What `push` is called with when the app goes back: without a history, that leads to the first screen. */
const back = ['/app/goals']
const push = vi.spyOn(router, 'push')
beforeEach(() => void push.mockReset().mockResolvedValue())
localStorage.setItem('token', 'sample-token')

async function save(form: Form<any>, data: object) {
  await expect.poll(() => form.isReady).toBe(true)
  Object.assign(form.data, data)
  await form.save()
}

const sBody = 'Tea?'
const inPage = (apiPrefix: string, parent: string) => [
  [`${apiPrefix}/discussions`, { sView: 'all', iAmount: '5', iPage: '1', [parent]: '42' }],
  [`${apiPrefix}/view_topic`, { iTopicId: '42003', iAmountOfPost: '10', iPage: '1' }],
  [`${apiPrefix}/create_topic`, { [parent]: '42', sTitle: 'Tea', sBody, iWatch: true }],
  [`${apiPrefix}/post_reply`, { iTopicId: '42002', iQuoteId: null, sBody, iWatch: false }],
  [`${apiPrefix}/post_reply`, { iTopicId: '42003', iQuoteId: '42003001', sBody, iWatch: true }],
  [`${apiPrefix}/edit_post`, { iPostId: '42003001', sBody: 'Count me in &lt;3', iDeletePhoto: 0 }],
  [`${apiPrefix}/delete_post`, { iPostId: 42003001 }],
]

it.each([
  [groupBoard, 'group', inPage('group', 'iGroupId')],
  [businessBoard, 'vtbusinesspages', inPage('vtbusinesspages', 'iBusinessId')],
  [listingBoard, 'vtlistings', inPage('vtlisting', 'iListingId')],
  [
    forumBoard,
    'forum',
    [
      ['forum/view_forum', { iAmountOfTopic: '10', iPage: '1', iForumId: '42' }],
      ['forum/view_topic', { iTopicId: '42003', iAmountOfPost: '10', iPage: '1' }],
      ['forum/topic_create', { iForumId: '42', sTitle: 'Tea', sBody, iWatch: 1 }],
      ['forum/post_reply', { iTopicId: '42002', sBody, iWatch: 0 }],
      ['forum/post_reply', { iTopicId: '42003', iQuoteId: '42003001', sBody, iWatch: 1 }],
      ['forum/post_edit', { iPostId: '42003001', sBody: 'Count me in &lt;3', iDeletePhoto: 0 }],
      ['forum/post_delete', { iPostId: 42003001 }],
    ],
  ],
])('sends the requests of the board $typePrefix', async (board, type, requests) => {
  const site = mockSite()
  const { alert } = mockDialogs()
  const topics = createTopicList(board, 42)
  await topics.loadMore()
  const { posts } = new TopicPage(board, '42003')
  await posts.loadMore()
  expect(topics.items[0]!.getUrl()).toBe(`#/app/${type}_topic/42001`)
  expect(posts.items[0]!.getType()).toBe(`${type}_post`)

  await save(newTopic.make({ board, iParentId: '42' }), { sTitle: 'Tea', sBody })
  await save(reply.make({ board, iTopicId: '42002' }), { sBody })
  await save(reply.make({ board, iTopicId: '42003', iPostId: '42003001' }), { sBody })
  await save(editPost.make({ board, iPostId: '42003001' }), {})
  const post = new TopicPostActions(posts.items[0]!, board, () => {})
  const remove = post.getActions().at(-1)!
  await ('api' in remove && post.changeItem(remove))

  const asked = site.calls.filter(({ api }) => !api.endsWith('_info')).map(({ api, data }) => [api, data])
  expect(asked).toEqual(requests)
  expect(alert).not.toHaveBeenCalled()
  const created = board === forumBoard ? [expect.stringMatching(/^\/app\/forum_topic\/\d+$/)] : back
  expect(push.mock.calls).toEqual([created, back, back, back])
})

it.each([
  ['', '', 'Title cannot be empty'],
  ['x'.repeat(65), '', 'Please enter Title no more than 64 characters'],
  ['x'.repeat(64), '', 'Content cannot be empty'],
  [' ', ' ', undefined],
])('a topic "%s" with the text "%s"', async (sTitle, sBody, fault) => {
  const site = mockSite()
  const { alert } = mockDialogs()
  await save(newTopic.make({ board: groupBoard, iParentId: '42' }), { sTitle, sBody })
  expect(alert.mock.calls).toEqual(fault ? [[fault]] : [])
  expect(site.asked('group/create_topic')).toHaveLength(fault ? 0 : 1)
})

it('quotes a post that can’t be shown', async () => {
  const site = mockSite()
  const { alert } = mockDialogs()
  site.next('group/post_info', 'refuse')
  const form = reply.make({ board: groupBoard, iTopicId: '42001', iPostId: '42001001' })
  await save(form, { sBody })
  expect(form.shownFields.map(({ name }) => name)).toEqual(['sBody', 'iWatch'])
  expect(site.asked('group/post_reply')).toMatchObject([{ iQuoteId: '42001001' }])
  expect(alert).not.toHaveBeenCalled()
  expect(push.mock.calls).toEqual([back])
})

it('offers to pick a new photo only while the old one is marked for deletion', async () => {
  const site = mockSite()
  mockDialogs()
  site.next('forum/post_info', { reply: { sBody: 'At the lake', sPhotoUrl: '/lake.jpg' } }, 2)
  const form = editPost.make({ board: forumBoard, iPostId: '42001001' })
  await expect.poll(() => form.isReady).toBe(true)
  const getNames = () => form.shownFields.map(({ name }) => name)
  expect(getNames()).toEqual(['sBody', 'iDeletePhoto'])
  form.data.iDeletePhoto = 1
  expect(getNames()).toEqual(['sBody', 'iDeletePhoto', 'photoPath'])
  await save(form, { photoPath: '/sea.jpg' })
  const { data, files } = site.calls.at(-1)!
  expect(data).toEqual({
    iPostId: '42001001',
    sBody: 'At the lake',
    iDeletePhoto: '1',
    sTitle: 'sea.jpg',
    token: expect.any(String),
  })
  expect(files).toMatchObject([{ field: 'image', name: 'sea.jpg' }])
})

it.each([
  ['Ana Prado', 'Ana Prado said:Tea?'],
  [undefined, 'Tea?'],
])('quotes a post by %s', (sFullName, text) => {
  const place = document.createElement('div')
  createApp(QuotedPost, { post: TopicPost.from({ sBody, sFullName }) }).mount(place)
  expect(place.textContent).toBe(text)
})
