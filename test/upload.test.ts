import { expect, it } from 'vitest'
import { openApp } from './app.ts'

it('lets go of an upload that stalls, by its button and by the back key, and keeps the picture', async () => {
  const { page, site, path } = await openApp()
  const chooser = page.waitForEvent('filechooser')
  await page.evaluate(() => void (location.hash = '#/app/user/edit-cover/1'))
  const picture = await page.screenshot({ type: 'jpeg' })
  await (await chooser).setFiles({ name: 'cover.jpg', mimeType: 'image/jpeg', buffer: picture })

  const never = new Promise(() => {})
  const cancels = [
    () => page.getByRole('dialog').getByRole('button', { name: 'Cancel' }).click(),
    () => page.evaluate(() => void document.dispatchEvent(new Event('backbutton'))),
  ]
  for (const cancel of cancels) {
    site.next('user/edit_cover', { reply: never })
    await page.getByRole('button', { name: 'Save' }).click()
    await page.getByText('please wait').waitFor()
    await cancel()
    await page.getByText('please wait').waitFor({ state: 'detached' })
  }
  expect(await page.locator('ion-alert').count()).toBe(0)
  expect(path()).toBe('#/app/user/edit-cover/1')

  await page.getByRole('button', { name: 'Save' }).click()
  await page.getByText('Edited successfully').waitFor()
  expect(site.asked('user/edit_cover')).toHaveLength(3)
})
