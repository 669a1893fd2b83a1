import { expect, it } from 'vitest'
import { openApp } from './app.ts'

it('refuses a screen that the site does not allow', async () => {
  const { page } = await openApp({ at: '#/app/core/private-page' })
  await page.getByText('You do not have permission').waitFor()
  expect(await page.title()).toBe('Mobile Kinloom')
})
