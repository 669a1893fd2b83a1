import type { Page } from 'playwright-core'
import { expect, it } from 'vitest'
import { relationsOf } from '../site/content/relations.ts'
import { openApp } from './app.ts'
import { leaveAndReturn, mockPhonePlugins } from './phone.ts'

/** Opens the menu with a double tap, which must not close it again. */
const openMenu = (page: Page) => page.getByRole('button', { name: 'More' }).first().dblclick()

it('lists the notifications, opens one, and marks all as read', async () => {
  const { page, site, path, go } = await openApp({ at: '#/app/goals' })
  await openMenu(page)
  const bell = page.getByRole('button', { name: 'Notifications 23' })
  site.next('notification/fetch', { reply: [] })
  await bell.click()
  await page.getByText('No new notifications.').waitFor()
  await page.getByRole('button', { name: 'Mark All Read' }).waitFor()
  await page.getByRole('button', { name: 'Close' }).last().click()
  await bell.click()

  site.next('notification/makeread', 'refuse')
  const row = page
    .locator('ion-modal')
    .getByRole('button', { name: /Buy running shoes/ })
    .first()
  await row.click()
  await expect.poll(() => site.asked('notification/makeread')).toEqual([{ iNotificationId: 900 }])
  await page.getByRole('dialog', { name: 'Menu' }).waitFor({ state: 'hidden' })
  expect(path()).toBe('#/app/goals')
  await go('#/app/goal/7', () => row.dblclick({ delay: 100 }))
  await page.getByRole('heading', { name: 'Notifications' }).waitFor({ state: 'detached' })
  expect(site.asked('notification/makeread')).toHaveLength(2)

  await openMenu(page)
  await page.getByRole('button', { name: /Notifications/ }).click()
  const end = page.getByText('No more notifications')
  await expect
    .poll(async () => {
      await page.locator('ion-modal li').last().scrollIntoViewIfNeeded()
      return end.isVisible()
    })
    .toBe(true)
  expect(site.asked('notification/fetch').slice(-3)).toMatchObject([
    { iMinId: '0', iMaxId: '0', iLimit: '20', sAction: 'more' },
    { iMinId: '899', iMaxId: '880' },
    { iMinId: '899', iMaxId: '878' },
  ])
  await page.getByRole('button', { name: 'Mark All Read' }).click()
  await page.getByRole('button', { name: 'Notifications', exact: true }).waitFor()
  expect(site.asked('notification/markreadall')).toHaveLength(1)
})

it('always opens the menu scrolled to its top', async () => {
  const { page } = await openApp({ at: '#/app/goals' })
  await page.setViewportSize({ width: 390, height: 500 })
  await openMenu(page)
  const last = page.getByRole('button', { name: 'All sections' })
  await last.scrollIntoViewIfNeeded()
  const { y } = (await last.boundingBox())!
  await page.getByRole('button', { name: 'Close' }).click()
  await openMenu(page)
  await expect.poll(async () => (await last.boundingBox())!.y).toBeGreaterThan(y)
})

it('opens the menu with a swipe that began on a placeholder, although the rows replace that meanwhile', async () => {
  let answer!: (reply: object[]) => void
  const reply = new Promise<object[]>(done => (answer = done))
  const { page } = await openApp({ at: '#/app/friends', prepare: site => site.next('friend/fetch', { reply }) })
  const placeholder = page.locator('.coming')
  await placeholder.waitFor()
  const tools = await page.context().newCDPSession(page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: { x: number; y: number }[]) =>
    tools.send('Input.dispatchTouchEvent', { type, touchPoints })
  await touch('touchStart', { x: 5, y: 300 })
  await touch('touchMove', { x: 100, y: 300 })
  answer([])
  await placeholder.waitFor({ state: 'detached' })
  await touch('touchMove', { x: 200, y: 300 })
  await touch('touchEnd')
  const menu = page.getByRole('dialog', { name: 'All sections' })
  await expect.poll(async () => (await menu.boundingBox())!.x).toBe(0)

  // The next swipe scrolls the menu.
  const firstLine = menu.getByText('View profile')
  const { y } = (await firstLine.boundingBox())!
  await touch('touchStart', { x: 100, y: 600 })
  for (const y of [560, 500, 440, 380]) await touch('touchMove', { x: 100, y })
  await touch('touchEnd')
  await expect.poll(async () => (await firstLine.boundingBox())!.y).toBeLessThan(y)
})

it('keeps the search box of the menu visible when the keyboard opens', async () => {
  const { page } = await openApp({ at: '#/app/goals' })
  await openMenu(page)
  await page.getByRole('button', { name: 'Search' }).tap()
  const box = page.getByRole('searchbox')
  await box.fill('run')
  await page.setViewportSize({ width: 390, height: 400 })
  await expect.poll(async () => (await box.boundingBox())!.y).toBeLessThan(400 - 40)
})

it('keeps the entries of the open menu in place when the one for the chat appears late', async () => {
  let tell!: (reply: object) => void
  const reply = new Promise<object>(done => (tell = done))
  const { page } = await openApp({ at: '#/app/goals', prepare: site => site.next('core/settings', { reply }) })
  const settings = page.getByRole('button', { name: 'Settings' })
  await openMenu(page)
  await settings.tap({ trial: true })
  const place = await settings.boundingBox()
  tell({ chat_module: 'vtchat' })
  await page.getByRole('button', { name: 'Chat', exact: true }).waitFor()
  expect(await settings.boundingBox()).toEqual(place)
})

it('opens the menu as soon as its script, which failed to load, can be loaded again', async () => {
  const { page } = await openApp({ at: '#/app/goals' })
  const file = '**/right-menu*'
  await page.route(file, route => route.abort())
  await page.reload()
  const lost = page.waitForEvent('requestfailed')
  await openMenu(page)
  await lost
  await page.unroute(file)
  await page.getByRole('button', { name: 'Close' }).waitFor()
})

it('answers friend requests from the menu, and offers the choice again if the site refuses', async () => {
  const { page, site } = await openApp({ at: '#/app/user/9' })
  const question = page.getByText('Accept Friend Request')
  await question.waitFor()
  await openMenu(page)
  await page.getByRole('button', { name: 'Friend requests 3' }).click()
  const row = page.getByRole('listitem').filter({ hasText: 'Léa Fontaine' })

  site.next('friend/confirm', 'slow')
  site.next('friend/confirm', 'refuse')
  await row.getByRole('button', { name: 'Accept' }).dblclick()
  await row.getByText('Confirmed').waitFor()
  site.next('friend/deny', 'refuse')
  const other = page.getByRole('listitem').filter({ hasText: 'Noor Haddad' })
  await other.getByRole('button', { name: 'Deny' }).click()
  await page.getByRole('button', { name: 'OK', exact: true }).click()
  await other.getByRole('button', { name: 'Deny' }).click()
  await other.getByText('Denied').waitFor()
  expect(site.asked('friend/confirm')).toEqual([{ iUserId: 9 }])
  expect(site.asked('friend/deny')).toEqual([{ iUserId: 12 }, { iUserId: 12 }])
  await page.getByLabel('Friend requests 1').waitFor()

  site.next('friend/deny', 'slow')
  await page.getByRole('button', { name: 'Deny' }).click()
  await page.getByText('Denied').nth(1).waitFor()
  await page.evaluate(() => void document.dispatchEvent(new Event('backbutton')))
  await page.getByLabel('Friend requests 1').waitFor({ state: 'detached' })
  await question.waitFor({ state: 'detached' })
})

it('opens the screen that a tapped push notification names, also if the tap has started the app', async () => {
  const { page, site, path, go } = await openApp({ at: '#/app/goals' })
  await page.addInitScript(mockPhonePlugins, {
    pushNotificationActionPerformed: { notification: { data: { sType: 'notification', iId: '900' } } },
  })
  await page.reload()
  await expect.poll(path).toBe('#/app/goal/7')
  expect(site.asked('device/register')).toEqual([{ sDeviceId: 'device-1', sPlatform: 'android' }])

  const polls = site.asked('notification/update').length
  await page.evaluate(() =>
    window.phone.pushNotificationReceived!({ data: { sType: 'goal_category', page: 'roadmap' } }),
  )
  await expect.poll(() => site.asked('notification/update').length).toBe(polls + 1)
  expect(path()).toBe('#/app/goal/7')

  await go('#/app/settings')
  await page.getByRole('button', { name: 'Sign Out' }).tap()
  await go('#/app/signup', () => page.getByRole('button', { name: 'OK' }).tap())
  await expect
    .poll(() => page.evaluate(() => window.phoneCalls.slice(-2)))
    .toEqual(['removeAllDeliveredNotifications', 'unregister'])
})

it('tells the site where to send push notifications when the member comes back, if the first request got lost', async () => {
  const { page, site } = await openApp({ at: '#/app/goals' })
  await page.addInitScript(mockPhonePlugins)
  const getCount = () => site.asked('device/register').length
  site.next('device/register', 'lose')
  await page.reload()
  await expect.poll(getCount).toBe(1)
  await leaveAndReturn(page)
  await expect.poll(getCount).toBe(2)
})

it("removes the number from the app's icon on an iPhone when the member opens the app", async () => {
  const { page } = await openApp()
  await page.addInitScript(mockPhonePlugins)
  await page.addInitScript(() => void ((window as any).CapacitorCustomPlatform.name = 'ios'))
  await page.reload()
  const count = () =>
    page.evaluate(() => window.phoneCalls.filter(call => call === 'removeAllDeliveredNotifications').length)
  await expect.poll(count).toBe(1)
  await leaveAndReturn(page)
  await expect.poll(count).toBe(2)
})

it('still loads all friend requests after some of them were answered', async () => {
  const { page } = await openApp({
    at: '#/app/goals',
    prepare: site => {
      const { askedBy } = relationsOf(site)
      for (let iUserId = 100; iUserId < 121; iUserId++) {
        site.members.push({ ...site.members[1]!, iUserId })
        askedBy.add(iUserId)
      }
    },
  })
  await openMenu(page)
  await page.getByRole('button', { name: 'Friend requests 24' }).click()
  const rows = page.locator('ion-modal li')
  for (const i of [0, 1, 2, 3, 4]) {
    await rows.nth(i).getByRole('button', { name: 'Accept' }).click()
    await rows.nth(i).getByText('Confirmed').waitFor()
  }
  await expect
    .poll(async () => {
      await rows.last().scrollIntoViewIfNeeded()
      return rows.getByRole('button', { name: 'Accept' }).count()
    })
    .toBe(19)
})

it("closes a menu, and returns to the last step of a new goal, with the browser's back button", async () => {
  const { page, path, go } = await openApp({ at: '#/app/privacy' })
  const press = (name: string) => page.getByRole('button', { name, exact: true }).tap()
  await go('#/app/goals')
  await press('More')
  const menu = page.getByRole('dialog', { name: 'Menu' })
  await menu.waitFor()
  await page.goBack()
  await menu.waitFor({ state: 'detached' })
  expect(path()).toBe('#/app/goals')

  await go('#/app/goal/add')
  await press('Personal Goal')
  await press('Career')
  await page.goBack()
  await page.getByText('What type of goal is this?').waitFor()
  expect(path()).toBe('#/app/goal/add')
})
