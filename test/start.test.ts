import { expect, it } from 'vitest'
import type { Page } from 'playwright-core'
import { openApp, startMeasuringScripts } from './app.ts'
import type { Site } from '../site/site.ts'
import { mockPhonePlugins } from './phone.ts'

/** Presses the phone's back key, which Capacitor reports with this event. */
const pressBack = (page: Page) => page.evaluate(() => void document.dispatchEvent(new Event('backbutton')))

it('starts with the sign-up if nobody is signed in, and keeps the address of an invitation', async () => {
  const { page, path, site } = await openApp({ signedIn: false })
  expect(path()).toBe('#/app/signup')
  expect(await page.title()).toBe('Mobile Kinloom')
  expect(site.calls).toEqual([])

  await page.goto(page.url().replace(/#.*/, '?again#/app/signup/a-code'))
  await page.waitForSelector('.ion-page')
  expect(path()).toBe('#/app/signup/a-code')
})

it('starts with the home screen if a member is signed in, and sends their token and language from the first request on', async () => {
  const { page, path, site } = await openApp({ at: '#/app/no-such-screen' })
  expect(path()).toBe('#/app/goals')
  expect(site.calls[0]!.token).toBe('sample-token')

  const [request] = await Promise.all([page.waitForRequest(/request=/), page.reload()])
  expect(await request.allHeaders()).toMatchObject({ token: 'sample-token', kl4lang: 'en' })
  await page.waitForSelector('.ion-page')
  await page.evaluate(() => void (location.hash = '#/app/no-such-screen'))
  await expect.poll(path).toBe('#/app/goals')
})

it('requests the first page of the planner before it draws anything, and only once, also on a phone', async () => {
  const { page, site } = await openApp()
  await page.addInitScript(mockPhonePlugins)
  await page.addInitScript(() => {
    const { fetch } = window
    window.fetch = (address, init) => {
      const isEarly = !document.querySelector('ion-app') && String(address).includes('goal/topGoalFetch')
      if (isEarly) document.title = 'Early'
      return fetch(address, init)
    }
  })
  site.calls.length = 0
  await page.reload()
  await page.locator('.swipe-row').first().waitFor()
  expect(await page.title()).toBe('Early')
  await expect.poll(() => site.asked('device/register')).toHaveLength(1)
  await page.waitForLoadState('networkidle')
  const isFirst = ({ iPage }: { iPage?: number }) => iPage === 1
  expect(site.asked('goal/topGoalFetch').filter(isFirst)).toEqual([{ iLimit: 10, sSearch: '', iPage: 1 }])
})

it('shows the footer again after Android has closed the keyboard and the app was in the background', async () => {
  const { page } = await openApp()
  await page.addInitScript(mockPhonePlugins)
  await page.reload()
  const foot = page.getByRole('button', { name: 'Quick links' }).first()
  await foot.waitFor()
  await page.evaluate(() => window.phone.keyboardWillShow!({ keyboardHeight: 300 }))
  await foot.waitFor({ state: 'hidden' })
  await page.evaluate(() => {
    Object.defineProperty(document, 'hidden', { value: true })
    document.dispatchEvent(new Event('visibilitychange'))
  })
  await foot.waitFor()
})

it('goes back with the back key, which first closes dialogs and menus', async () => {
  const { page, path, go } = await openApp({
    at: '#/app/friends',
    prepare: site => site.next('friend/fetch', 'refuse'),
  })
  const alert = page.locator('ion-alert')
  await alert.getByText('The site refused this.').waitFor()
  await pressBack(page)
  await alert.waitFor({ state: 'detached' })
  expect(path()).toBe('#/app/friends')

  await go('#/app/core/private-page')
  await page.getByText('You do not have permission').waitFor()
  await go('#/app/friends', () => pressBack(page))

  await go('#/app/goals')
  await page.getByRole('button', { name: 'Quick links' }).first().click()
  const link = page.getByRole('button', { name: 'Habit Tracker' })
  await link.waitFor()
  await pressBack(page)
  await link.waitFor({ state: 'detached' })
  await page.keyboard.press('Enter')
  await link.waitFor()
  await page.keyboard.press('Escape')
  await link.waitFor({ state: 'detached' })
  expect(path()).toBe('#/app/goals')
})

it('only hides at the back key on the home screen, because Android ends the pending requests of an app that closes', async () => {
  const { page } = await openApp()
  await page.addInitScript(mockPhonePlugins)
  await page.reload()
  await page.locator('.swipe-row').first().waitFor()
  await pressBack(page)
  const getCalls = () => page.evaluate(() => window.phoneCalls)
  await expect.poll(getCalls).toContain('minimizeApp')
  expect(await getCalls()).not.toContain('exitApp')
})

it('leads back to the home screen if the app was reloaded on another one, as iPhones do', async () => {
  const { page, go } = await openApp({ at: '#/app/message/62' })
  await go('#/app/goals', () => page.getByRole('button', { name: 'Back' }).tap())
})

it('leads back to the same screen as before if an iPhone has reloaded the app on a form', async () => {
  const { page, go } = await openApp()
  await page.addInitScript(mockPhonePlugins)
  await page.reload()
  await go('#/app/event/501/photos')
  await go('#/app/event/501/add_photos')
  for (let i = 0; i < 2; i++) await page.reload()
  await go('#/app/event/501/photos', () => page.getByRole('button', { name: 'Cancel' }).tap())
  await go('#/app/goals', () => page.getByRole('button', { name: 'Back' }).tap())
})

it("goes back with Android's back gesture, which begins like the swipe that opens the menu", async () => {
  const { page, go } = await openApp()
  await go('#/app/friends')
  await page.getByText('Ana Prado').waitFor()
  const tools = await page.context().newCDPSession(page)
  for (const x of [3, 20, 40, 60]) {
    const type = x === 3 ? 'touchStart' : 'touchMove'
    await tools.send('Input.dispatchTouchEvent', { type, touchPoints: [{ x, y: 400 }] })
  }
  await tools.send('Input.dispatchTouchEvent', { type: 'touchCancel', touchPoints: [] })
  await go('#/app/goals', () => pressBack(page))
})

it('goes back with the back key while the action sheet that opened the screen is still closing', async () => {
  const { page } = await openApp({ at: '#/app/friends' })
  await page.getByRole('button', { name: 'Actions' }).first().tap()
  const row = page.getByRole('button', { name: 'Send message' })
  await row.tap({ trial: true })
  const tools = await page.context().newCDPSession(page)
  await tools.send('Animation.enable')
  await tools.send('Animation.setPlaybackRate', { playbackRate: 0.1 })
  await row.tap()
  await page.waitForURL(/messages/)
  await pressBack(page)
  await page.waitForURL(/friends$/)
  expect(await page.locator('ion-action-sheet').count()).toBe(1)
})

it.each([
  ['after a start without a network', (site: Site) => void (site.always = 'lose')],
  ['if only its list was loaded', (site: Site) => site.next('event/detail', 'lose')],
])('loads all parts of a screen with one "Try again" %s', async (_when, prepare) => {
  const { page, site } = await openApp({ at: '#/app/event/501/photos', prepare })
  const again = page.getByRole('button', { name: 'Try again' })
  await again.waitFor()
  site.always = undefined
  await again.tap()
  await page.getByRole('heading', { name: 'Saturday long run' }).waitFor()
})

it.each([
  ['planner', true, '.swipe-row'],
  ['entry', false, 'button[type=submit]'],
])('shows the %s after 130 kB of script at most', async (_name, signedIn, first) => {
  const { page } = await openApp({ signedIn })
  await page.addInitScript(() => {
    const start = window.setTimeout
    // Skips everything that the app delays until it's idle, or for half a second. On a slow machine, that would otherwise be
    // loaded before the first screen shows, and be counted.
    window.requestIdleCallback = () => 0
    window.setTimeout = ((run: () => void, delay = 0) => (delay < 500 ? start(run, delay) : 0)) as typeof setTimeout
  })
  // Intercepting requests turns off the browser's cache, so that all scripts are loaded again and counted.
  await page.route('**/*.js', route => route.continue())
  const address = page.url()
  // Leaves the page, so that scripts which it's still loading aren't counted.
  await page.goto('about:blank')
  const weigh = startMeasuringScripts(page)
  await page.goto(address)
  await page.locator(first).first().waitFor()
  const { sum, scripts } = await weigh()
  expect(sum, scripts).toBeLessThan(130)
})

it("uses the app's own icon element, also if the app starts with a goal", async () => {
  const { page } = await openApp({ at: '#/app/goal/7' })
  await page.getByText('43%').waitFor()
  // Ionic's element would give the icons no names for screen readers, and load additional code.
  expect(await page.locator('ion-icon.hydrated').count()).toBe(0)
})

it('restores unsaved texts after the phone has ended the app, until they are saved', async () => {
  const { page, site, go } = await openApp({ at: '#/app/blog/902/edit' })
  const title = page.getByRole('textbox', { name: 'Title' })
  const privacy = page.getByLabel('View Privacy')
  const getChosen = () => privacy.evaluate((list: HTMLSelectElement) => list.selectedOptions[0]!.text)
  const post = page.getByRole('textbox')
  /** Ends the app while another app is open, and starts it with the home screen. */
  const restart = async () => {
    const home = page.url().replace(/#.*/, '#/app/goals')
    await page.goto('about:blank')
    await page.goto(home)
    await page.waitForSelector('.ion-page')
  }
  await title.fill('Soup & a lot of patience')
  await privacy.focus()
  await privacy.selectOption({ label: 'Friends & followers' })
  await restart()
  await go('#/app/blog/903/edit')
  await title.waitFor()
  expect(await title.inputValue()).not.toContain('patience')
  await go('#/app/blog/902/edit')
  await expect.poll(() => title.inputValue()).toBe('Soup & a lot of patience')
  expect(await getChosen()).toBe('Friends & followers')

  await go('#/app/feed/add/default')
  await post.fill('Two hours of work, and then this.')
  await restart()
  await go('#/app/feed/add/default')
  await expect.poll(() => post.inputValue()).toBe('Two hours of work, and then this.')
  await go('#/app/goals', () => page.getByRole('button', { name: 'Post' }).click())
  expect(site.asked('feed/post')).toHaveLength(1)
  await restart()
  await go('#/app/feed/add/default')
  await post.waitFor()
  expect(await post.inputValue()).toBe('')
})

it('shows a message in a browser that is too old for the app', async () => {
  const { page } = await openApp()
  await page.addInitScript(() => void delete (HTMLElement.prototype as { inert?: boolean }).inert)
  await page.reload()
  await page.getByText('This phone is too old').waitFor()
})
