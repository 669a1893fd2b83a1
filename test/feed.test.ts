import { expect, it } from 'vitest'
import { openApp } from './app.ts'

it('reads the feed on, and sorts it by a hashtag and by a list of friends', async () => {
  const { page, site, go, path } = await openApp({ at: '#/app/goals' })
  await page.getByRole('button', { name: 'More', exact: true }).waitFor()
  await go('#/app/newsfeed')
  const posts = page.getByRole('article')
  await posts.first().waitFor()
  expect(site.asked('feed/fetch')[0]).toEqual({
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

  await page.getByRole('link', { name: '#running' }).first().click()
  await expect.poll(() => posts.count()).toBeLessThan(5)
  expect(site.asked('feed/fetch').at(-1)).toMatchObject({ actionFilter: 'hashtag', filterValue: 'running' })
  expect(path()).toBe('#/app/newsfeed')
  const filter = page.getByLabel('Show', { exact: true })
  expect(await filter.locator('option').allTextContents()).toEqual([
    '#running',
    'All',
    'Friends',
    'Running group',
    'Family & neighbours',
    'Saved',
    'Settings',
  ])

  // Two lists of one kind: the second one is asked for, and stays chosen on the way back.
  await filter.selectOption('Family & neighbours')
  await expect
    .poll(() => site.asked('feed/fetch').at(-1))
    .toMatchObject({ actionFilter: 'custom_list', filterValue: '5' })
  await page.getByText('No more activities').waitFor()
  const before = site.asked('feed/fetch').length
  await go('#/app/privacy')
  await go('#/app/newsfeed', () => page.getByRole('button', { name: 'Back' }).click())
  await page.getByText('Family & neighbours').first().waitFor()
  expect(await posts.count()).toBeGreaterThan(0)
  expect(site.asked('feed/fetch').length).toBe(before)
})
