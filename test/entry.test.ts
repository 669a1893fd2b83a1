import { expect, it } from 'vitest'
import { makePost, postsOf } from '../site/content/posts.ts'
import { type Journey, openApp } from './app.ts'
import { mockPhonePlugins } from './phone.ts'

const stored = ({ page }: Journey, key: string) => page.evaluate(name => localStorage.getItem(name), key)

async function signUp({ page }: Journey) {
  await page.getByLabel('FIRST NAME').tap()
  for (const text of ['Nina', 'Berg', 'nina@example.com']) {
    await page.keyboard.type(text)
    await page.keyboard.press('Enter')
  }
  await page.keyboard.type('secret')
  await page.getByRole('button', { name: 'Sign Up' }).tap()
}

it('signs a new member up', async () => {
  const app = await openApp({ signedIn: false })
  expect(app.path()).toBe('#/app/signup')
  await signUp(app)
  await app.go('#/app/goals', () => app.page.getByRole('button', { name: 'GOT IT!' }).dblclick({ delay: 100 }))
  // The second tap hasn't opened anything on the next screen.
  expect(await app.page.getByRole('button', { expanded: true }).count()).toBe(0)
  expect(app.site.asked('user/signup_check_email')).toEqual([{ sEmail: 'nina@example.com' }])
  const [account] = app.site.asked('user/signup_account')
  expect(account).toMatchObject({ sFirstName: 'Nina', sPassword: 'secret', sTimeZone: expect.any(String) })
  expect(app.site.asked('user/userImportData')).toEqual([{ ...account, iUserId: expect.any(Number) }])
})

it("lets a new member continue after their data couldn't be loaded at first", async () => {
  const app = await openApp({ signedIn: false, prepare: site => site.next('user/userImportData', 'refuse') })
  await signUp(app)
  await app.page.getByText('The site refused this.').waitFor()
  await app.page.getByRole('button', { name: 'OK' }).tap()
  expect(await stored(app, 'viewer')).toBeNull()
  await app.go('#/app/goals', () => app.page.getByRole('button', { name: 'GOT IT!' }).tap())
  expect(await stored(app, 'viewer')).toContain('Nina Berg')
})

it('signs out and in again, after a wrong password', async () => {
  const app = await openApp({ at: '#/app/signup' })
  const { page, site, go } = app
  await go('#/app/signin', () => page.getByRole('link', { name: 'Sign in.' }).tap())
  expect(site.calls.find(call => call.api === 'user/logout')?.token).toBe('sample-token')

  await page.getByLabel('EMAIL').fill('joana@example.com')
  await page.getByLabel('PASSWORD').fill('wrong')
  await page.getByRole('button', { name: 'Sign in' }).tap()
  await page.getByText('Invalid e-mail or password.').waitFor()
  await page.getByRole('button', { name: 'OK' }).tap()
  expect(await page.getByLabel('EMAIL').inputValue()).toBe('joana@example.com')

  await page.locator('ion-alert').waitFor({ state: 'detached' })
  await page.getByLabel('PASSWORD').tap()
  await page.keyboard.type('aimwell')
  const landing = page.waitForURL(/#\/app\/user\/landing$/)
  await go('#/app/goals', () => page.getByLabel('PASSWORD').press('Enter'))
  await landing
  expect(await stored(app, 'viewer')).toContain('Joana Reis')
})

it('offers to sign in again after the site has ended the session', async () => {
  const { page, go } = await openApp({ prepare: site => site.sessions.clear() })
  // The planner and the feed below it are both refused, but only one alert shows.
  const again = page.getByRole('button', { name: 'Sign in again', includeHidden: true })
  await again.nth(1).waitFor()
  await page.getByRole('button', { name: 'OK' }).tap()
  await go('#/app/signin', () => again.first().tap())
  await page.getByLabel('EMAIL').fill('joana@example.com')
  await page.getByLabel('PASSWORD').fill('aimwell')
  await go('#/app/goals', () => page.getByLabel('PASSWORD').press('Enter'))
  await page.getByText('Water the plants').waitFor()
})

it('asks for a new password and comes back to the sign-in', async () => {
  const { page, site, go } = await openApp({ at: '#/app/signin', signedIn: false })
  await go('#/app/forgot-password', () => page.getByRole('link', { name: 'Forgot password?' }).tap())
  await page.getByLabel('Your Email').fill('joana@example.com')
  await go('#/app/signin', () => page.getByRole('button', { name: 'Send' }).tap())
  await page.getByText('You have been sent an email').waitFor()
  expect(site.asked('user/forgot')).toEqual([{ sEmail: 'joana@example.com' }])
})

it('leads back to the entry screen, and from there through the welcome slides to the sign-up', async () => {
  const { page, go } = await openApp({ signedIn: false })
  const goBack = () => go('#/app/login', () => page.getByRole('button', { name: 'Back' }).tap())
  await goBack()
  await go('#/app/signin', () => page.getByRole('button', { name: 'Sign in' }).tap())
  await go('#/app/forgot-password', () => page.getByRole('link', { name: 'Forgot password?' }).tap())
  await go('#/app/signin', () => page.evaluate(() => void document.dispatchEvent(new Event('backbutton'))))
  await goBack()
  await go('#/app/signup/welcome', () => page.getByRole('link', { name: 'Take a look first' }).tap())
  await page.getByRole('button', { name: 'Next' }).tap()
  await page.getByRole('button', { name: '5 / 5' }).tap()
  await go('#/app/signup', () => page.getByRole('button', { name: 'Get started' }).tap())
  await page.getByLabel('EMAIL').waitFor()
  await goBack()
})

it("leads from the page for Twitter to the site's own sign-in", async () => {
  const { page } = await openApp({ signedIn: false })
  await page.goto(new URL('social-connect-twitter.html', page.url()).href)
  const left = page.waitForRequest(request => request.url().endsWith('/?m=lite&name=twitter&module=vtmobile'))
  await page.getByText('Loading social connect...').waitFor()
  expect(await page.locator('script').count()).toBe(0)
  await left
})

it("isn't signed out by links in other members' posts", async () => {
  const { page, path, site, go } = await openApp({ at: '#/app/goals' })
  const app = page.url().replace(/#.*/, '')
  const links = ['#/app/signup', app + '#/app/signup/a-code', app + '?again#app/signin', app + '#/app/friends']
  const posts = links.map((sHref, i) =>
    makePost(304 - i, 2, { aAttachments: [{ sModelType: 'core_link', sTitle: `Look ${i}`, sHref }] }),
  )
  postsOf(site).unshift(...posts)
  await go('#/app/newsfeed')
  // The invitation comes last, because it shows an alert. The other two do nothing.
  for (const i of [0, 2, 1]) await page.getByRole('heading', { name: `Look ${i}` }).tap()
  await page.getByText('This invitation is for new members.').waitFor()
  await page.getByRole('button', { name: 'OK', exact: true }).tap()
  await page.evaluate(() => void (location.hash = '#/app/login'))
  await expect.poll(path).toBe('#/app/newsfeed')
  await go('#/app/friends', () => page.getByRole('heading', { name: 'Look 3' }).tap())
  expect(site.asked('user/logout')).toEqual([])
  expect(page.context().pages()).toHaveLength(1)
})

it('tells a signed-in member that an invitation is for new members, also if it has started the app', async () => {
  const { page, path, site } = await openApp({ at: '#/app/signup-partner/a-code' })
  await page.getByText('This invitation is for new members.').waitFor()
  expect(path()).toBe('#/app/goals')
  expect(site.asked('user/logout')).toEqual([])
})

it('opens "aimwell://" links on a phone, except harmful ones', async () => {
  const { page, site, go } = await openApp({ at: '#/app/goals' })
  const goBack = () => page.evaluate(() => void document.dispatchEvent(new Event('backbutton')))
  const tap = async (url: string) => {
    // After a sign-out, the app starts again. A phone keeps the event until somebody listens to it.
    await page.waitForFunction(() => window.phone.appUrlOpen)
    await page.evaluate(link => window.phone.appUrlOpen!({ url: link }), url)
  }
  await page.addInitScript(mockPhonePlugins, { appUrlOpen: { url: 'aimwell://app/friends' } })
  await page.reload()
  await page.waitForURL(/friends$/)
  await go('#/app/goals', goBack)

  const harmful = [
    'aimwell://app/login',
    'aimwell:https://example.com/#/app/friends',
    'aimwell://?request=user/logout',
    'javascript:location.hash="/app/friends"',
    'other://app/friends',
  ]
  for (const url of harmful) await tap(url)
  await go('#/app/search/%3Cimg%20src=x%3E', () => tap('aimwell://app/search/%3Cimg%20src=x%3E'))
  await go('#/app/goals', goBack)
  await tap('aimwell://app/signup/a-code')
  await page.getByText('This invitation is for new members.').waitFor()
  await page.getByRole('button', { name: 'OK', exact: true }).tap()
  expect(site.asked('user/logout')).toEqual([])

  await go('#/app/settings')
  await page.getByRole('button', { name: 'Sign Out' }).tap()
  await go('#/app/signup', () => page.getByRole('button', { name: 'OK' }).tap())
  await tap('aimwell://app/goal/7')
  await go('#/app/signup/a-code', () => tap('aimwell://app/signup/a-code'))
})
