import type { Page } from 'playwright-core'
import { expect, it } from 'vitest'
import { openApp } from './app.ts'

type Point = [x: number, y: number]

/** Moves as many fingers as there are ways, each from one point to another. */
async function touch(page: Page, ...ways: [from: Point, to: Point][]) {
  const tools = await page.context().newCDPSession(page)
  const send = (type: 'touchStart' | 'touchMove', share: number) =>
    tools.send('Input.dispatchTouchEvent', {
      type,
      touchPoints: ways.map(([[x, y], [toX, toY]], id) => ({ id, x: x + (toX - x) * share, y: y + (toY - y) * share })),
    })
  await send('touchStart', 0)
  for (const share of [0.25, 0.5, 0.75, 1]) await send('touchMove', share)
  await tools.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
}

it('opens a photo among its neighbours, and does with it all that can be done', async () => {
  const { page, site, path } = await openApp({ at: '#/app/photos' })
  const tiles = page.locator('.tiles li')
  const viewer = page.locator('.viewer')
  const picture = viewer.locator('.swiper-slide-active img')
  const getWidth = async () => (await picture.boundingBox())!.width
  // The third is popular, and not where it stands among all others.
  await page.getByRole('button', { name: 'Search' }).click()
  await page.getByLabel('List By').selectOption('Most Popular')
  await expect.poll(() => site.asked('photo/fetch_photo').at(-1)?.sOrder).toBe('popular')
  await tiles.nth(2).getByRole('button').click()
  const opened = { sItemType: 'album_photo', sParentType: 'all_photos', iParentId: '-1', iLimit: '10', iNextPage: '1' }
  await expect
    .poll(() => site.asked('photo/slider'))
    .toMatchObject([
      { ...opened, sAction: 'next' },
      { ...opened, sAction: 'prev' },
    ])
  await viewer.getByRole('button', { name: 'Share' }).waitFor()
  const first = await picture.getAttribute('src')
  await touch(page, [
    [300, 400],
    [90, 410],
  ])
  await expect.poll(() => picture.getAttribute('src')).not.toBe(first)
  await touch(page, [
    [90, 400],
    [300, 410],
  ])
  await expect.poll(() => picture.getAttribute('src')).toBe(first)
  await expect.poll(async () => (await picture.boundingBox())!.x).toBeGreaterThan(-100)

  await touch(
    page,
    [
      [180, 400],
      [80, 300],
    ],
    [
      [210, 400],
      [310, 500],
    ],
  )
  await expect.poll(getWidth).toBeGreaterThan(700)
  await touch(page, [
    [300, 300],
    [90, 500],
  ])
  // At once: the end of a swipe is no first tap.
  await Promise.all([page.touchscreen.tap(195, 400), page.touchscreen.tap(195, 400)])
  expect(await viewer.isVisible()).toBe(true)
  await expect.poll(getWidth).toBe(390)

  await touch(page, [
    [195, 300],
    [200, 600],
  ])
  await viewer.waitFor({ state: 'detached' })
  expect(path()).toBe('#/app/photos')
})
