import { expect, it, vi } from 'vitest'
import { topicBoardOf } from '../../../site/content/discussions'
import { mockDialogs, mockSite } from '../../../site/testing'
import { itemDeleted } from '@/global/base/item/item-events'
import { forumBoard, groupBoard } from './boards'
import { createTopicList } from './list/topic-list'
import { TopicPage } from './topic-page'

it('closes a topic after its last post was deleted, but not while more posts can load', async () => {
  const site = mockSite()
  const { alert } = mockDialogs()
  topicBoardOf(site, 'group').findTopic(42004)!.posts.splice(11)
  const vm = new TopicPage(groupBoard, '42004')
  const leave = vi.spyOn(vm, 'goBack').mockReturnValue()
  const { posts } = vm
  const remove = async () => {
    const post = posts.items[0]!
    await vm.send('group/delete_post', { iPostId: post.getId() })
    vm.removeDeletedPost(post)
  }
  await posts.loadMore()
  while (posts.items.length) await remove()
  await expect.poll(() => posts.items.length).toBeTruthy()

  site.next('group/view_topic', 'refuse')
  await remove()
  await expect.poll(() => alert.mock.calls.length).toBeTruthy()
  expect(leave).not.toHaveBeenCalled()
  await posts.retry()
  expect(leave).toHaveBeenCalledOnce()
})

it("stays in the list if another board's topic with the same id was deleted", async () => {
  mockSite().next('forum/topic_info', { reply: { iTopicId: 42004 } })
  const topics = createTopicList(groupBoard, 42)
  await topics.loadMore()
  const other = new TopicPage(forumBoard, '42004')
  await expect.poll(() => other.loader.isReady).toBe(true)
  itemDeleted.emit(other.item)
  expect(topics.items).toHaveLength(5)
})
