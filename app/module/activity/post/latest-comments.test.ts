import { createApp, effectScope, nextTick } from 'vue'
import { expect, it } from 'vitest'
import { mockDialogs, mockSite } from '../../../../site/testing.ts'
import { makeComment, threadsOf } from '../../../../site/content/comments.ts'
import { makePost, postsOf } from '../../../../site/content/posts.ts'
import { like, toggle } from '@/global/base/item/toggle'
import { FeedController } from '../list/feed-list'
import { Post } from './post'
import { LatestComments } from './latest-comments'
import LatestCommentsSection from './latest-comments.vue'

it.each(['before', 'after'])(
  'keeps a comment deleted if the comments are closed, and opened %s the response',
  async when => {
    const site = mockSite()
    mockDialogs()
    const aComments = [{ iCommentId: 1 }, { iCommentId: 2 }]
    const post = Post.from({ iActionId: 299, iTotalComment: 2, aComments })
    const scope = effectScope()
    const thread = scope.run(() => new LatestComments(post))!
    site.next('comment/remove', { reply: {} })
    const deletion = thread.onItemDelete(thread.items[0]!)
    // By then, the question whether to delete the comment has been answered.
    await Promise.resolve()
    await Promise.resolve()
    scope.stop()
    if (when === 'after') await deletion
    const again = new LatestComments(post)
    await deletion
    const ids = (shown: LatestComments) => shown.items.map(comment => comment.getId())
    expect(ids(again)).toEqual([2])
    expect(post.iTotalComment).toBe(1)

    // The feed is loaded again, with a new comment by somebody else.
    post.merge({ aComments: [{ iCommentId: 2 }, { iCommentId: 3 }] })
    expect(ids(new LatestComments(post))).toEqual([2, 3])
  },
)

it('keeps a like that is being sent while the feed reloads', async () => {
  const site = mockSite()
  const post = Post.from({ iActionId: 299, aComments: [{ iCommentId: 2, bIsLiked: false }] })
  const thread = new LatestComments(post)
  site.next('like/like', { reply: {} })
  const tap = toggle(thread.items[0]!, like)
  post.merge({ aComments: [{ iCommentId: 2, bIsLiked: false }] })
  expect(thread.items[0]!.isLiked()).toBe(true)
  await tap
})

it('removes a comment that the site refuses to delete because it is gone already', async () => {
  const site = mockSite()
  mockDialogs()
  const feed = new FeedController({ iLimit: 5 })
  await feed.loadMore()
  feed.setVisibleRows(() => feed.items)
  const [post] = feed.items
  const thread = new LatestComments(post!)
  const { length } = thread.items
  threadsOf(site).find(post!.getReference()).pop()
  await thread.onItemDelete(thread.items.at(-1)!)
  await expect.poll(() => thread.items).toHaveLength(length - 1)
})

it('shows what others have commented meanwhile, but adds no new posts above', async () => {
  const site = mockSite()
  const feed = new FeedController({ iLimit: 5 })
  await feed.loadMore()
  feed.setVisibleRows(() => feed.items)
  const post = feed.items[0]!
  const thread = new LatestComments(post)
  threadsOf(site)
    .find(post.getReference())
    .push(makeComment(site, site.members[2]!, 'Me too', 1))
  postsOf(site).unshift(makePost(site.newId(), 3, { sContent: 'News' }))
  await thread.onPostComment('Well done')
  await expect.poll(() => thread.items.map(comment => comment.getContent())).toContain('Me too')
  expect(feed.items[0]).toBe(post)
})

it('keeps the text box until its text is sent or removed, although the author of the post has disabled comments', async () => {
  const post = Post.from({ iActionId: 299 })
  const { entered } = new LatestComments(post).useDraft()
  const section = document.createElement('div')
  createApp(LatestCommentsSection, { post, url: '' }).mount(section)
  entered.text = 'Well done'
  post.merge({ bCanComment: false })
  await nextTick()
  expect(section.querySelector('textarea')?.value).toBe('Well done')
  entered.text = ''
  await nextTick()
  expect(section.querySelector('textarea')).toBeNull()
})
