import { expect, it, onTestFinished, vi } from 'vitest'
import { like, toggle } from '@/global/base/item/toggle'
import { getDataVersion, trackChange } from '@/global/request/changes'
import { makePost, postsOf } from '../../../../site/content/posts.ts'
import { mockSite } from '../../../../site/testing.ts'
import { useCommentDraft } from '@/module/comment/comment-thread'
import { FeedController } from './feed-list'

const ids = (feed: FeedController) => feed.items.map(post => post.getId())

it('asks for older and newer posts by the ids of its first and last one, and sends its own query with them', async () => {
  const site = mockSite()
  const feed = new FeedController({ sItemType: 'home', iLimit: 5, iMinId: 0, iMaxId: 0 })
  await feed.loadMore()
  await feed.loadMore()
  site.next('feed/fetch', { reply: [{ iActionId: 302 }, { iActionId: 301 }] })
  await feed.refresh()
  feed.remove(302)
  await feed.loadMore()

  const ask = (sAction: string, iMinId: number, iMaxId: number) => {
    return { sItemType: 'home', iLimit: '5', sAction, iMinId: String(iMinId), iMaxId: String(iMaxId) }
  }
  expect(site.asked('feed/fetch')).toEqual([
    ask('more', 0, 0),
    ask('more', 300, 296),
    ask('new', 300, 291),
    ask('more', 301, 291),
  ])
  expect(ids(feed).slice(0, 2)).toEqual([301, 300])

  const group = new FeedController({ sItemType: 'group', iItemId: 3 })
  await group.loadMore()
  expect([feed, group].map(list => list.getPostUrl(feed.items[0]!))).toEqual([
    '#/app/activity_action/301',
    '#/app/activity_action/301/group/3',
  ])
  expect(site.asked('feed/fetch').at(-1)).toEqual({ sItemType: 'group', iItemId: '3', sAction: 'more' })
})

it('shows the new likes of the posts in view when the feed is pulled down', async () => {
  const site = mockSite()
  const feed = new FeedController({})
  await feed.loadMore()
  feed.setVisibleRows(() => feed.items.slice(0, 2))
  site.next('feed/refresh', { reply: { 300: { iTotalLike: 12 }, 299: 'deleted' } })
  await feed.refresh()
  expect(site.asked('feed/refresh')).toEqual([{ aFeedId: [300, 299] }])
  expect(feed.items[0]!.iTotalLike).toBe(12)
  expect(ids(feed).slice(0, 2)).toEqual([300, 298])
})

it('updates posts that others have changed, unless the member has changed something since they were loaded', async () => {
  const site = mockSite()
  const rows = [1, 2, 3].map(iActionId => ({ iActionId, etag: 'a', sContent: 'old', bCanLike: 1, iTotalLike: 4 }))
  site.next('feed/fetch', { reply: rows })
  const feed = new FeedController({})
  await feed.loadMore()
  const states = {
    1: 'deleted',
    2: { etag: 'a', sContent: 'new' },
    3: { etag: 'b', sContent: 'new', iTotalLike: 4 },
  } as const

  const asked = getDataVersion()
  await toggle(feed.items[2]!, like)
  feed.updatePosts(states, asked)
  expect(feed.items).toHaveLength(3)
  expect(feed.items[2]).toMatchObject({ sContent: 'old', iTotalLike: 5, bIsLiked: true })

  feed.updatePosts(states, getDataVersion())
  expect(feed.items.map(post => [post.getId(), post.sContent])).toEqual([
    [2, 'old'],
    [3, 'new'],
  ])
})

it('keeps a deleted post until the member has sent or removed the comment that they are writing on it', () => {
  const feed = new FeedController({})
  feed.addNew([{ iActionId: 1 }, { iActionId: 2 }])
  const { entered } = useCommentDraft(feed.items[0]!)
  entered.text = 'Well done'
  feed.updatePosts({ 1: 'deleted', 2: 'deleted' }, getDataVersion())
  expect(ids(feed)).toEqual([1])
  entered.text = ''
  feed.updatePosts({ 1: 'deleted' }, getDataVersion())
  expect(ids(feed)).toEqual([])
})

it('updates the posts in view after a change that took long, but adds no new ones above', async () => {
  const site = mockSite()
  const feed = new FeedController({ iLimit: 5 })
  await feed.loadMore()
  feed.setVisibleRows(() => feed.items.slice(0, 2))
  const [first] = feed.items
  postsOf(site)[1]!.sContent = 'Corrected'
  postsOf(site).unshift(makePost(site.newId(), 3, { sContent: 'News' }))
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const makeSlowChange = async () => {
    void trackChange(new Promise(done => setTimeout(done, 4000)))
    await vi.advanceTimersByTimeAsync(4000)
  }
  await makeSlowChange()
  expect(feed.items[1]!.sContent).toBe('Corrected')
  expect(feed.items[0]).toBe(first)

  // The member has scrolled up from the feed to the planner, and will go on reading.
  feed.setVisibleRows(() => [])
  await makeSlowChange()
  expect(feed.items[0]).toBe(first)
})
