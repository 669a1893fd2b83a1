import { expect, it } from 'vitest'
import { mockSite } from '../../../../site/testing.ts'
import { Post } from '../post/post'
import { NewsFeed } from './news-feed'

it('offers to show all posts again after a hashtag, even if the site’s filters could not be loaded', async () => {
  const site = mockSite()
  site.next('feed/filter_list', 'lose')
  const feed = new NewsFeed()
  feed.filterHashTag('running', Post.from({ isAdvFeed: 1 }))
  const last = () => site.asked('feed/fetch').at(-1)
  await expect.poll(() => last()).toMatchObject({ actionFilter: 'hashtag', filterValue: 'running' })
  const choices = feed.getFilterMenu()
  expect(choices.map(choice => choice.resource_title)).toEqual(['#running', 'All Updates', 'Settings'])

  feed.chooseFilter(choices[1]!)
  await expect.poll(() => last()).toMatchObject({ actionFilter: 'all' })
  expect(feed.getChosenFilterIndex()).toBe(0)

  await expect.poll(() => feed.hasFilterMenu).toBe(false)
  await feed.refresh()
  await expect.poll(() => feed.getFilterMenu().length).toBeGreaterThan(2)
})
