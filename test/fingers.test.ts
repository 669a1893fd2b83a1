import { expect, it } from 'vitest'
import { openApp } from './app.ts'
import { openHand } from './hand.ts'

it('scrolls a list again after another screen opened while the member pulled the list down', async () => {
  const { page, go } = await openApp({ at: '#/app/blogs' })
  const hand = await openHand(page)
  const row = page.getByRole('listitem').first()
  await page.locator('ion-refresher.refresher-native').waitFor()
  await hand.put(0, 200, 400)
  await hand.move(0, 0, 160)
  await go('#/app/events')
  await hand.lift()
  await go('#/app/blogs', () => page.goBack())
  const { y } = (await row.boundingBox())!
  const scroll = async () => {
    await hand.drag(200, 700, 0, -300)
    return (await row.boundingBox())!.y
  }
  await expect.poll(scroll).toBeLessThan(y - 200)
})

it('handles each touch once, however often the member has come back to a list', async () => {
  const { page, go } = await openApp({ at: '#/app/blogs' })
  const tools = await page.context().newCDPSession(page)
  const countTouchListeners = async () => {
    const expression = "document.querySelector('ion-content').shadowRoot.querySelector('.inner-scroll')"
    const { result } = await tools.send('Runtime.evaluate', { expression })
    const { listeners } = await tools.send('DOMDebugger.getEventListeners', { objectId: result.objectId! })
    return listeners.filter(({ type }) => type === 'touchstart').length
  }
  await expect.poll(countTouchListeners).toBe(1)
  for (let visit = 0; visit < 3; visit++) {
    await go('#/app/events')
    await go('#/app/blogs', () => page.goBack())
  }
  await expect.poll(countTouchListeners).toBe(1)
})

it('does not reload a list at whose top the member selects text with a mouse', async () => {
  const { page, site } = await openApp({ at: '#/app/blogs' })
  await page.locator('ion-refresher.refresher-native').waitFor()
  await page.mouse.move(8, 300)
  await page.mouse.down()
  await page.mouse.move(10, 700, { steps: 20 })
  await page.mouse.up()
  await page.waitForTimeout(1000)
  expect(site.asked('blog/get')).toHaveLength(1)
})

it('leaves a to-do as it is if another screen opens while it is being swiped', async () => {
  const { page, site, go } = await openApp({ at: '#/app/goals' })
  const hand = await openHand(page)
  const row = page.getByRole('listitem').first()
  const { y } = (await row.boundingBox())!
  await hand.put(0, 100, y + 25)
  await hand.move(0, 200, 0)
  await go('#/app/events')
  await hand.lift()
  await go('#/app/goals', () => page.goBack())
  await expect.poll(async () => (await row.boundingBox())!.x).toBe(0)
  expect(site.asked('goal/todoComplete')).toEqual([])
})

it('shows a photo in its place again after a swipe became a pinch, and leads on after a swipe that another screen ended', async () => {
  const { page, go } = await openApp({ at: '#/app/photos' })
  const hand = await openHand(page)
  const picture = page.locator('.viewer .swiper-slide-active img')
  const getPlace = async () => {
    const { x, width } = (await picture.boundingBox())!
    return { x, width }
  }
  await page.locator('.tiles button').nth(3).tap()
  await expect.poll(getPlace).toEqual({ x: 0, width: 390 })
  await hand.put(0, 240, 400)
  await hand.move(0, -60, 0)
  await hand.put(1, 150, 470)
  await hand.move(0, 60, -80)
  await hand.move(1, -60, 80)
  expect((await getPlace()).width).toBeGreaterThan(600)
  await hand.move(0, -60, 80)
  await hand.move(1, 60, -80)
  await hand.lift()
  await expect.poll(getPlace).toEqual({ x: 0, width: 390 })

  await hand.put(0, 240, 400)
  await hand.move(0, 0, 200)
  await go('#/app/events')
  await hand.lift()
  await go('#/app/photos', () => page.goBack())
  const address = await picture.getAttribute('src')
  await hand.drag(340, 400, -300, 0)
  await expect.poll(getPlace).toEqual({ x: 0, width: 390 })
  expect(await picture.getAttribute('src')).not.toBe(address)
})
