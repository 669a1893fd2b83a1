import { expect, it } from 'vitest'
import { openApp } from './app.ts'

it('shows one column on a tablet held sideways, in which photos fit, and opens them on the whole screen', async () => {
  const { page, go } = await openApp({ at: '#/app/newsfeed' })
  const tablet = { width: 1024, height: 600 }
  await page.setViewportSize(tablet)
  const photo = (await page.locator('article .text img').first().boundingBox())!
  expect([photo.width < 600, photo.height < 500]).toEqual([true, true])
  await go('#/app/photos')
  await page.locator('ion-content button:has(img)').first().tap()
  await expect.poll(() => page.locator('ion-modal .ion-page').last().boundingBox()).toEqual({ x: 0, y: 0, ...tablet })
})

it('has room for the date picker and its buttons on a phone held sideways', async () => {
  const { page } = await openApp({ at: '#/app/events/add' })
  await page.setViewportSize({ width: 844, height: 390 })
  await page.getByRole('button', { name: /Start Date/ }).tap()
  const ok = page.locator('ion-modal').getByRole('button', { name: 'OK' })
  await expect.poll(async () => (await ok.boundingBox())!.y).toBeLessThan(390 - 44)
  await ok.tap()
  await page.locator('ion-modal').waitFor({ state: 'detached' })
})
