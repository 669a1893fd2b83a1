import type { Page } from 'playwright-core'
import { expect, it } from 'vitest'
import { makePost, postsOf } from '../site/content/posts.ts'
import { openApp } from './app.ts'

async function pullDown(page: Page) {
  await page.locator('ion-refresher.refresher-native').waitFor({ state: 'attached' })
  const tools = await page.context().newCDPSession(page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', y?: number) =>
    tools.send('Input.dispatchTouchEvent', { type, touchPoints: y === undefined ? [] : [{ x: 195, y }] })
  await touch('touchStart', 200)
  for (let y = 225; y <= 450; y += 25) await touch('touchMove', y)
  await touch('touchEnd')
}

it('loads older and newer posts, and filters the feed by a hashtag and by a list of friends', async () => {
  const { page, site, go, path } = await openApp({ at: '#/app/newsfeed' })
  const asked = () => site.asked('feed/fetch').at(-1)
  const posts = page.getByRole('article')
  await posts.first().waitFor()
  expect(asked()).toEqual({
    iLimit: '5',
    iMinId: '0',
    iMaxId: '0',
    actionFilter: 'all',
    filterValue: '',
    sAction: 'more',
  })
  await page.locator('ion-content').hover()
  await page.mouse.wheel(0, 3000)
  await expect.poll(() => site.asked('feed/fetch')[1]).toMatchObject({ iMinId: '300', iMaxId: '296', sAction: 'more' })
  await page.mouse.wheel(0, -9000)

  postsOf(site).unshift(makePost(301, 3, { sContent: 'Just now' }))
  await pullDown(page)
  await posts.first().getByText('Just now').waitFor()
  expect(site.asked('feed/fetch')).toContainEqual(expect.objectContaining({ iMinId: '300', sAction: 'new' }))

  await page.getByRole('link', { name: '#running' }).first().click()
  await expect.poll(asked).toMatchObject({ actionFilter: 'hashtag', filterValue: 'running' })
  expect(path()).toBe('#/app/newsfeed')
  const filter = page.getByLabel('Show', { exact: true })
  expect((await filter.locator('option').allTextContents()).slice(0, 2)).toEqual(['#running', 'All'])

  // There are two custom lists. The second one is requested, and is still selected after the member comes back.
  await filter.selectOption('Family & neighbours')
  await expect.poll(asked).toMatchObject({ actionFilter: 'custom_list', filterValue: '5' })
  await go('#/app/privacy')
  await go('#/app/newsfeed', () => page.getByRole('button', { name: 'Back' }).click())
  await posts.first().waitFor()
  await page.locator('label span').getByText('Family & neighbours').waitFor()
  expect(asked()).toMatchObject({ filterValue: '5' })

  await filter.selectOption('Saved')
  await page.getByText('No post found.').waitFor()
})

it('comments on a post and likes it, both in the feed and on its own screen', async () => {
  const { page, site, go } = await openApp({ at: '#/app/newsfeed' })
  const post = page.getByRole('article').filter({ hasText: 'Ten kilometres' })
  const comments = post.getByRole('button', { name: /Comments/ })
  await comments.click()
  await post.getByText('View all 11 comments').waitFor()
  expect(await page.getByRole('textbox').count()).toBe(1)
  expect(await post.getByRole('article').count()).toBe(3)

  const box = post.getByRole('textbox')
  site.next('comment/add', 'refuse')
  await box.fill('Well <b>run</b>!')
  await post.getByRole('button', { name: 'Post' }).click()
  await page.getByRole('button', { name: 'OK', exact: true }).click()
  expect(await box.inputValue()).toBe('Well <b>run</b>!')
  await post.getByRole('button', { name: 'Post' }).dblclick()
  await post.getByText('Well <b>run</b>!', { exact: true }).waitFor()
  await expect.poll(() => comments.textContent()).toContain('12')
  expect(site.asked('comment/add')).toHaveLength(2)

  await post.getByRole('button', { name: 'Like', exact: true }).click()
  const start = { position: { x: 3, y: 22 } }
  await post.getByRole('button', { name: 'People who liked this: 8' }).click(start)
  await page.locator('ion-modal').getByText('Joana Reis').waitFor()
  await page.locator('ion-modal').getByRole('button', { name: 'Back' }).click()

  // After the member has changed the post on its own screen, the feed shows the changes, too.
  const open = () => go('#/app/activity_action/299', () => post.getByText(/View all 1. comments/).click())
  await open()
  await page.getByRole('button', { name: 'Like', exact: true }).click()
  await page.getByRole('button', { name: 'People who liked this: 7' }).waitFor()
  await page.getByRole('textbox').fill('Said on its own screen')
  await page.getByRole('button', { name: 'Post' }).click()
  await page.getByRole('article').getByText('Said on its own screen').waitFor()
  site.next('feed/refresh', 'lose')
  await go('#/app/newsfeed', () => page.getByRole('button', { name: 'Back' }).click())
  await post.getByRole('button', { name: 'People who liked this: 7' }).waitFor()
  await post.getByText('Said on its own screen').waitFor()
  await open()
  await go('#/app/newsfeed/hashtag/running', () => page.getByRole('link', { name: '#running' }).click())
  await go('#/app/activity_action/299', () => page.getByRole('button', { name: 'Back' }).click())
  await page.getByRole('button', { name: 'Actions' }).click()
  await go('#/app/newsfeed', () => page.getByText("I don't want to see this").click())
  await page.getByRole('article').first().waitFor()
  expect(await post.count()).toBe(0)
})

it('permanently shows the posts of a hidden member again', async () => {
  const { page, site, go } = await openApp({ at: '#/app/newsfeed' })
  const post = page.getByRole('article').filter({ hasText: 'Ten kilometres' })
  const leaveAndReturn = async () => {
    await go('#/app/privacy')
    await go('#/app/newsfeed', () => page.getByRole('button', { name: 'Back' }).click())
  }
  await post.getByRole('button', { name: 'Actions' }).click()
  site.next('feed/hide', 'slow')
  await page.getByText('Hide all from Ana Prado').click()
  await expect.poll(() => site.asked('feed/hide')).toHaveLength(1)
  await leaveAndReturn()
  await post.waitFor({ state: 'detached' })

  await page.getByLabel('Show', { exact: true }).selectOption('Settings')
  await page.getByRole('button', { name: 'Show posts from Ana Prado again' }).click()
  await page.getByRole('button', { name: 'Save', exact: true }).last().click()
  await post.waitFor()
  await leaveAndReturn()
  await page.getByRole('article').first().waitFor()
  expect(await post.count()).toBe(1)

  await post.getByRole('button', { name: 'Actions' }).click()
  await page.getByText('Hide all from Ana Prado').click()
  await page.getByText('First 10 km without a break').waitFor({ state: 'detached' })
})

it('updates posts that others have changed or deleted as soon as the member stops scrolling', async () => {
  const { page, site } = await openApp({ at: '#/app/newsfeed' })
  const posts = page.getByRole('article')
  await posts.first().waitFor()
  const first = await posts.nth(1).elementHandle()
  const [gone, changed] = postsOf(site)
  postsOf(site).shift()
  changed!.sContent = 'Eleven kilometres, in fact'
  await page.locator('ion-content').hover()
  await page.mouse.wheel(0, 30)
  await page.getByText('Eleven kilometres').waitFor()
  await page.getByText(gone!.sContent).waitFor({ state: 'detached' })
  expect(await first!.textContent()).toContain('Eleven')
  expect(site.asked('feed/refresh')).toEqual([{ aFeedId: [300, 299, 298] }])
})

it('keeps the feed visible while the planner above it is refreshing', async () => {
  const { page, site } = await openApp({ at: '#/app/goals' })
  const post = page.getByRole('article').first()
  await page.getByText('Meet about the second one').scrollIntoViewIfNeeded()
  await post.waitFor()
  await page.locator('ion-content').hover()
  await page.mouse.wheel(0, -9000)
  expect(site.asked('feed/fetch')[0]).toMatchObject({ sItemType: 'home', iLimit: '5' })
  const drawn = await post.elementHandle()
  const asked = site.asked('goal/topGoalFetch').length
  site.next('goal/topGoalFetch', 'slow')
  await pullDown(page)
  await expect.poll(() => site.asked('goal/topGoalFetch').length).toBeGreaterThan(asked + 1)
  expect(await drawn!.isVisible()).toBe(true)
})

it('keeps the visible posts in place when the planner above them grows, also on iPhones', async () => {
  const { page, site, go } = await openApp({ at: '#/app/goals' })
  // Behaves like Safari on iPhones, which has no scroll anchoring.
  await page.addStyleTag({ content: '* { overflow-anchor: none !important }' })
  await page.getByText('Meet about the second one').scrollIntoViewIfNeeded()
  const like = page.getByRole('article').first().getByRole('button', { name: 'Like', exact: true })
  await like.evaluate(button => button.scrollIntoView({ block: 'center' }))
  const place = await like.boundingBox()
  await like.tap()
  await go('#/app/privacy')
  site.next('goal/topGoalFetch', { change: rows => [{ iId: 1, sType: 'goal_todo', sTitle: 'News' }, ...(rows as [])] })
  await go('#/app/goals', () => page.goBack())
  await page.getByText('News', { exact: true }).waitFor({ state: 'attached' })
  await expect.poll(() => like.boundingBox()).toEqual(place)
})
