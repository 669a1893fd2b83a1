import { expect, it } from 'vitest'
import { openApp } from './app.ts'
import { mockPhonePlugins } from './phone.ts'

it('changes the e-mail address at the second try', async () => {
  const { page, site, go } = await openApp({ at: '#/app/settings' })
  await go('#/app/settings/general-email', () => page.getByRole('link', { name: 'Email address' }).tap())
  const address = page.getByLabel('Email Address')
  await address.fill('joana@example.org')
  site.next('setting/general_email', 'refuse')
  await page.getByRole('button', { name: 'Save' }).tap()
  await page.getByText('The site refused this.').waitFor()
  await page.getByRole('button', { name: 'OK' }).tap()
  expect(await address.inputValue()).toBe('joana@example.org')

  await go('#/app/settings', () => page.getByRole('button', { name: 'Save' }).tap())
  await page.getByText('Your email has been updated').waitFor()
  await page.getByRole('link', { name: 'Email address joana@example.org' }).waitFor()
})

it('says that a switched setting is not saved yet, and asks before discarding it', async () => {
  const { page, go } = await openApp({ at: '#/app/settings' })
  await go('#/app/settings/privacy-browse', () => page.getByRole('link', { name: 'Profile Search' }).tap())
  await page.getByRole('switch').tap()
  await go('#/app/settings')
  await go('#/app/settings/privacy-browse')
  await page.getByText('not saved yet').waitFor()
  await page.getByRole('button', { name: 'Back' }).tap()
  await page.getByText('Leave without saving?').waitFor()
  await go('#/app/settings', () => page.getByRole('button', { name: 'OK' }).tap())
})

it('shows whether a switch is on if the device replaces all colors', async () => {
  const { page } = await openApp({ at: '#/app/settings/privacy-browse' })
  await page.emulateMedia({ forcedColors: 'active' })
  const lookOff = await page.locator('ion-toggle').screenshot()
  await page.getByRole('switch').tap()
  await expect.poll(() => page.locator('ion-toggle').screenshot()).not.toEqual(lookOff)
})

it('scrolls a long list of options to the selected one', async () => {
  const { page } = await openApp({ at: '#/app/settings/general-locale' })
  const getTop = () => page.locator('label:has(:checked)').evaluate(row => row.getBoundingClientRect().top)
  await expect.poll(async () => Math.abs((await getTop()) - 422)).toBeLessThan(200)
})

it('unblocks a member and blocks them again', async () => {
  const { page, site } = await openApp({ at: '#/app/settings/privacy-block' })
  const row = page.getByRole('listitem').filter({ hasText: 'Pablo Ruiz' })
  for (const label of ['Un-block', 'Block']) {
    await row.getByRole('button', { name: label, exact: true }).tap()
    await page.getByRole('button', { name: 'OK' }).tap()
  }
  await row.getByRole('button', { name: 'Un-block' }).waitFor()
  expect(site.calls.filter(({ api }) => api.endsWith('block'))).toMatchObject([
    { api: 'user/unblock', data: { iUserId: 13 } },
    { api: 'user/block', data: { iUserId: 13 } },
  ])
})

it('switches to another language at once, and keeps it after a restart', async () => {
  const { page, go } = await openApp({ at: '#/app/goals' })
  await go('#/app/settings')
  await page.getByRole('button', { name: 'Language English' }).tap()
  await page.getByRole('button', { name: 'Deutsch' }).tap()
  await page.getByRole('heading', { name: 'Einstellungen' }).waitFor()
  const title = page.getByRole('heading', { name: 'Wochenplan' })
  await go('#/app/goals', () => page.getByRole('button', { name: /Zurück/ }).tap())
  await title.waitFor()
  const [request] = await Promise.all([page.waitForRequest(/core\/allows/), page.reload()])
  expect(await request.headerValue('kl4lang')).toBe('de')
  await title.waitFor()
})

it("deletes the account, and all data on the phone except other members' unsaved texts and read chats", async () => {
  const { page, site, go } = await openApp({ at: '#/app/settings' })
  const texts = { 1: [{ place: 'a', time: Date.now() }], 2: [{ place: 'b', time: Date.now() }] }
  const readChats = { chatRead2: '{"5":7}', vtchatRead12: '{"5":8}' }
  await page.evaluate(stored => void Object.assign(localStorage, stored), {
    entered: JSON.stringify(texts),
    chatRead1: '{"5":9}',
    ...readChats,
  })
  await page.addInitScript(mockPhonePlugins)
  await page.reload()
  await go('#/app/settings/notification-email', () => page.getByRole('link', { name: 'Notification Alert' }).tap())
  await page.getByText('Disable notification sound').tap()
  site.next('setting/notification', 'refuse')
  await page.getByRole('button', { name: 'Save' }).tap()
  await page.getByRole('button', { name: 'OK' }).tap()
  expect(await page.evaluate(() => localStorage.disableNotificationSound)).toBe('1')

  await go('#/app/settings/delete-account')
  const remove = page.getByRole('button', { name: 'Delete My Account' })
  await remove.tap()
  await page.getByRole('button', { name: 'Cancel' }).tap()
  await remove.tap()
  await page.getByRole('button', { name: 'OK' }).tap()
  await page.getByText('Your account has been deleted.').waitFor()
  await go('#/app/signin', () => page.getByRole('button', { name: 'OK' }).last().tap())
  expect(site.asked('user/deleteAccount')).toEqual([{ iUserId: 1 }])
  expect(site.asked('user/logout')).toEqual([])
  const others = { entered: JSON.stringify({ 2: texts[2] }), ...readChats }
  expect(await page.evaluate(async () => [{ ...localStorage }, await caches.keys()])).toEqual([others, []])
  expect(await page.evaluate(() => window.phoneCalls.slice(-4))).toEqual([
    'createChannel',
    'deleteChannel',
    'removeAllDeliveredNotifications',
    'unregister',
  ])
})
