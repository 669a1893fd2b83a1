import { expect, it } from 'vitest'
import { openApp } from './app.ts'

it('opens a link in the privacy policy in a new window', async () => {
  const { page, path } = await openApp({ at: '#/app/privacy', signedIn: false })
  await page.context().route('https://example.com/**', route => route.fulfill({ body: 'outside' }))
  const opened = page.context().waitForEvent('page')
  await page.getByRole('link', { name: 'our site' }).click()
  expect((await opened).url()).toBe('https://example.com/policy')
  expect(await (await opened).evaluate(() => window.opener)).toBeNull()
  expect(path()).toBe('#/app/privacy')
})

it('sends feedback once, with the member’s current e-mail address, but not without a text', async () => {
  const { page, site, go } = await openApp({ at: '#/app/feedback' })
  const submit = page.getByRole('button', { name: 'Submit' })
  await submit.click()
  await page.getByText('Comment can not be empty').waitFor()
  await page.getByRole('button', { name: 'OK' }).click()
  await page.locator('ion-alert').waitFor({ state: 'detached' })

  await page.getByPlaceholder('Comments...').fill('The planner is a joy.')
  await go('#/app/settings/general-email')
  await page.getByLabel('Email Address').fill('joana@example.org')
  await go('#/app/feedback', () => page.getByRole('button', { name: 'Save' }).click())
  site.next('user/sendFeedback', 'slow')
  await submit.dblclick()
  await go('#/app/privacy')
  await expect.poll(() => site.asked('user/sendFeedback')).toHaveLength(1)
  await go('#/app/feedback', () => page.getByRole('button', { name: 'Back' }).click())
  await page.getByText('Thank you for sharing your feedback').waitFor()
  expect(site.asked('user/sendFeedback')).toEqual([
    { comment: 'The planner is a joy.', firstname: 'Joana', lastname: 'Reis', email: 'joana@example.org' },
  ])
})
