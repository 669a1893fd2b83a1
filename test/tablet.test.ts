import { expect, it } from 'vitest'
import type { Site } from '../site/site.ts'
import { openApp } from './app.ts'

it('shows a single column with photos that fit it on a tablet in landscape format, and opens photos full screen', async () => {
  const { page, go } = await openApp({ at: '#/app/newsfeed' })
  const tablet = { width: 1024, height: 600 }
  await page.setViewportSize(tablet)
  const photo = (await page.locator('article .text img').first().boundingBox())!
  expect([photo.width < 600, photo.height < 500]).toEqual([true, true])
  await go('#/app/photos')
  await page.locator('ion-content button:has(img)').first().tap()
  await expect.poll(() => page.locator('ion-modal .ion-page').last().boundingBox()).toEqual({ x: 0, y: 0, ...tablet })
})

it('fits the date picker and its buttons on a phone in landscape format', async () => {
  const { page } = await openApp({ at: '#/app/events/add' })
  await page.setViewportSize({ width: 844, height: 390 })
  await page.getByRole('button', { name: /Start Date/ }).tap()
  const ok = page.locator('ion-modal').getByRole('button', { name: 'OK' })
  await expect.poll(async () => (await ok.boundingBox())!.y).toBeLessThan(390 - 44)
  await ok.tap()
  await page.locator('ion-modal').waitFor({ state: 'detached' })
})

it('scrolls a search panel that is higher than a phone in landscape format', async () => {
  const { page } = await openApp({ at: '#/app/vtjobposting_jobs' })
  await page.setViewportSize({ width: 844, height: 300 })
  await page.getByRole('button', { name: 'Search' }).tap()
  const panel = page.getByRole('search')
  await panel.getByLabel('Industry').waitFor()
  await panel.hover()
  await page.mouse.wheel(0, 1000)
  const search = panel.getByRole('button', { name: 'Search' })
  await expect.poll(async () => (await search.boundingBox())!.y).toBeLessThan(300 - 40)
})

it('has no buttons in the area beside the camera of a phone in landscape format', async () => {
  const { page, go } = await openApp({ at: '#/app/photos' })
  await page.setViewportSize({ width: 844, height: 390 })
  await page.addStyleTag({ content: ':root { --ion-safe-area-left: 47px !important }' })
  const lookAtSides = () =>
    page.evaluate(() => {
      const buttons = [...document.querySelectorAll('.screen button, ion-modal button, .menu.shown button')]
      const seen = buttons.filter(button => button.checkVisibility({ visibilityProperty: true }))
      const first = Math.min(...seen.map(button => button.getBoundingClientRect().left))
      return { isClear: first >= 47, pageWidth: document.elementFromPoint(2, 200)?.closest('.ion-page')?.clientWidth }
    })
  const clear = { isClear: true, pageWidth: 844 }
  expect(await lookAtSides()).toEqual(clear)
  await page.locator('ion-content button:has(img)').first().tap()
  await page.getByRole('button', { name: 'Comments' }).waitFor()
  await expect.poll(lookAtSides).toEqual(clear)
  await go('#/app/vtchat/2')
  await page.getByRole('button', { name: 'Emoticons' }).tap()
  await page.getByRole('tab', { name: 'Sticker' }).waitFor()
  expect(await lookAtSides()).toEqual(clear)
})

it.each([
  ['the quick links', '#/app/goals', 'Quick links', 'My Goals'],
  ['a calendar', '#/app/events/add', /Start Date/, 'Next month'],
])('leads the Tab key in circles through %s, and closes them with Escape', async (_name, at, button, inside) => {
  const { page } = await openApp({ at })
  await page.getByRole('button', { name: button }).press('Enter')
  const part = page.getByRole('button', { name: inside })
  // Waits until it has stopped moving.
  await part.tap({ trial: true })
  const pressTab = async () => {
    await page.keyboard.press('Tab')
    return page.evaluate(() => {
      const focused = document.activeElement!
      const { x, y, width, height } = focused.getBoundingClientRect()
      const isInSight = focused.contains(document.elementFromPoint(x + width / 2, y + height / 2))
      return { name: focused.ariaLabel || focused.textContent, isInSight }
    })
  }
  const firstRound = []
  const secondRound = []
  for (let i = 0; i < 20; i++) firstRound.push(await pressTab())
  for (let i = 0; i < 20; i++) secondRound.push(await pressTab())
  expect(firstRound.filter(({ isInSight }) => !isInSight)).toEqual([])
  expect(new Set(secondRound.map(({ name }) => name))).toEqual(new Set(firstRound.map(({ name }) => name)))
  await page.keyboard.press('Escape')
  await part.waitFor({ state: 'detached' })
})

it('shows an alert above the quick links', async () => {
  const prepare = (site: Site) => site.next('goal/teamGoalFetch', 'refuse', 2)
  const { page, go } = await openApp({ at: '#/app/goals', prepare })
  await page.getByRole('button', { name: 'Quick links' }).tap()
  await page.getByRole('alertdialog').getByRole('button', { name: 'OK' }).tap()
  await go('#/app/goal/habits', () => page.getByRole('button', { name: 'Habit Tracker' }).tap())
})

it('scrolls a new screen with the keyboard, although the title in the bar has the focus', async () => {
  const { page, go } = await openApp({ at: '#/app/goals' })
  await go('#/app/blogs')
  const row = page.getByRole('listitem').first()
  const getY = async () => (await row.boundingBox())!.y
  const start = await getY()
  await page.keyboard.press('PageDown')
  await expect.poll(getY).toBeLessThan(start)
  await page.keyboard.press('Home')
  await expect.poll(getY).toBe(start)
})
