import { expect, it } from 'vitest'
import { openApp } from './app.ts'
import { openHand } from './hand.ts'

it('says in the chosen language which month the date picker shows, and which day is chosen', async () => {
  const phrases = { 'Next month': 'Nächster Monat', 'Show year picker': 'Jahr wählen', Today: 'Heute' }
  const { page } = await openApp({
    at: '#/app/events/add',
    lang: 'de',
    prepare: site => site.next('core/phrases', { reply: phrases }),
  })
  await page.getByLabel('Start Date').tap()
  const today = page.getByRole('button', { name: /^Heute, / })
  expect(await today.getAttribute('aria-pressed')).toBe('true')
  await page.getByRole('button', { name: /20\d\d, Jahr wählen$/ }).waitFor()
  const month = page.locator('.date-sheet').getByRole('status')
  const before = await month.textContent()
  await page.getByRole('button', { name: 'Nächster Monat' }).tap()
  await expect.poll(() => month.textContent()).not.toBe(before)
})

it('turns the date picker by a month for each swipe and tap on an arrow, however quickly others follow', async () => {
  const { page } = await openApp({ at: '#/app/events/edit/501' })
  const hand = await openHand(page)
  await page.getByRole('button', { name: 'Start Date' }).tap()
  const month = page.locator('.date-sheet').getByRole('status')
  await expect.poll(() => month.textContent()).toBe('January 2027')
  const { x, y } = (await page.getByRole('button', { name: 'Next month' }).boundingBox())!
  for (let i = 0; i < 3; i++) {
    await page.touchscreen.tap(x + 20, y + 20)
    await page.waitForTimeout(200)
  }
  await expect.poll(() => month.textContent()).toBe('April 2027')
  // Members may tap a day before the next month has come to rest.
  await hand.drag(300, y + 200, -200, 0)
  await page.touchscreen.tap(200, y + 200)
  await page.waitForTimeout(1000)
  expect(await month.textContent()).toBe('May 2027')
})

it('shows the same month after the member has split the screen, for example to look up a date in another app', async () => {
  const { page } = await openApp({ at: '#/app/events/edit/501' })
  await page.getByRole('button', { name: 'Start Date' }).tap()
  const month = page.locator('.date-sheet').getByRole('status')
  await expect.poll(() => month.textContent()).toBe('January 2027')
  await page.setViewportSize({ width: 390, height: 400 })
  await page.waitForTimeout(500)
  expect(await month.textContent()).toBe('January 2027')
})
