import { createApp, effectScope } from 'vue'
import { expect, it } from 'vitest'
import { Model } from '@/global/base/item/model'
import { ItemLoader } from '@/global/base/load/item-loader'
import { mockDialogs, mockSite } from '../../../site/testing.ts'
import { makeComment, threadsOf } from '../../../site/content/comments.ts'
import { Comment } from './comment'
import CommentRow from './comment-row.vue'
import { CommentThread } from './comment-thread'

const ids = (thread: CommentThread) => thread.items.map(comment => comment.getId())

it('loads the next page after the last loaded comment, and keeps a new one at the end', async () => {
  const site = mockSite()
  const thread = new CommentThread(Model.from({ id: 5, sModelType: 'goal_milestone', iTotalComment: 11 }), { iNote: 1 })
  await thread.loadMore()
  const lastLoaded = ids(thread).at(-1)
  expect(await thread.onPostComment(' ')).toBe(true)
  const posted = ids(thread).at(-1)
  while (thread.canLoadMore) await thread.loadMore()

  expect(ids(thread)).toEqual([...new Set(ids(thread))])
  expect(thread.items).toHaveLength(12)
  expect(ids(thread).at(-1)).toBe(posted)
  expect(thread.item.iTotalComment).toBe(12)
  const next = { iLastCommentIdViewed: String(lastLoaded), iNote: '1' }
  expect(site.asked('comment/listallcomments')).toContainEqual(expect.objectContaining(next))
  expect(site.asked('comment/add')).toEqual([
    { aAttachment: {}, iItemId: 5, sItemType: 'goal_milestone', sText: ' ', iNote: 1 },
  ])

  // Others may write at the same time.
  const written = threadsOf(site).find({ iItemId: 5, sItemType: 'goal_milestone', iNote: 1 })
  written.push(makeComment(site, site.members[1]!, 'Me too', 0))
  await thread.onPostComment('And me')
  const loadRest = () => thread.loadMore().then(() => ids(thread))
  await expect.poll(loadRest).toEqual(written.map(({ iCommentId }) => iCommentId))
})

it('counts the comments that others have written before a new one', async () => {
  const site = mockSite()
  const item = Model.from({ id: 801, sModelType: 'poll' })
  const loader = new ItemLoader(item, 'poll/detail', { idName: 'iPollId' })
  await expect.poll(() => loader.isReady).toBe(true)
  const thread = new CommentThread(item)
  await thread.loadMore()
  threadsOf(site)
    .find(item.getReference())
    .push(makeComment(site, site.members[1]!, 'Me too', 0))
  await thread.onPostComment('And me')
  await expect.poll(() => thread.items).toHaveLength(3)
  await expect.poll(() => item.getTotalComment()).toBe(3)
})

it('shows a new comment once, although the list has loaded it before the response', async () => {
  const site = mockSite()
  const thread = new CommentThread(Model.from({ id: 3, sModelType: 'photo' }))
  const read = async (reply: unknown) => {
    await thread.loadMore()
    return reply
  }
  site.next('comment/add', { change: read as never })
  await thread.onPostComment('Well done')
  expect(ids(thread)).toEqual([...new Set(ids(thread))])
  expect(thread.items.at(-1)!.getContent()).toBe('Well done')
})

it('removes a comment only after the site has deleted it', async () => {
  const site = mockSite()
  const { alert } = mockDialogs()
  const thread = new CommentThread(Model.from({ id: 3, sModelType: 'photo', iTotalComment: 1 }))
  await thread.loadMore()
  const [comment] = thread.items

  site.next('comment/remove', 'refuse')
  await thread.onItemDelete(comment!)
  expect(alert).toHaveBeenCalledOnce()
  expect([thread.items.length, thread.item.iTotalComment]).toEqual([1, 1])

  await thread.onItemDelete(comment!)
  expect([thread.items.length, thread.item.iTotalComment]).toEqual([0, 0])
  expect(site.asked('comment/remove')[1]).toEqual({ iItemId: comment!.getId(), sItemType: 'activity_comment' })
})

it('removes a comment if the site has deleted it, but the response was lost', async () => {
  const site = mockSite()
  mockDialogs()
  const thread = new CommentThread(Model.from({ id: 2, sModelType: 'photo' }))
  thread.setVisibleRows(() => thread.items)
  await thread.loadMore()
  await thread.onPostComment('Never mind')
  expect(thread.items).toHaveLength(11)
  site.next('comment/remove', { change: () => undefined })
  await thread.onItemDelete(thread.items.at(-1)!)
  await expect.poll(() => thread.items).toHaveLength(10)
})

it.each([
  ['counts a new comment', undefined, 2, ''],
  ['keeps the text of a refused comment', 'refuse', 1, 'Well done'],
  ['counts a new comment that the response lacks', { reply: true }, 2, ''],
] as const)('%s if the comments are closed before the response', async (_what, fault, count, draft) => {
  const site = mockSite()
  const item = Model.from({ id: 3, sModelType: 'photo', iTotalComment: 1 })
  const scope = effectScope()
  const thread = scope.run(() => new CommentThread(item))!
  if (fault) site.next('comment/add', fault)
  const box = thread.useDraft()
  box.entered.text = 'Well done'
  const posting = box.send(({ text }) => thread.onPostComment(text))
  expect(box.entered.text).toBe('')
  scope.stop()
  await posting
  expect([item.iTotalComment, new CommentThread(item).useDraft().entered.text]).toEqual([count, draft])
  box.entered.text = ''
})

it('shows only the date below a comment of somebody who has left the site', () => {
  const place = document.createElement('div')
  createApp(CommentRow, { comment: Comment.from({ sContent: 'Tea?', iTimeStamp: 1 }) }).mount(place)
  expect(place.querySelector('.note')!.children).toHaveLength(1)
})
