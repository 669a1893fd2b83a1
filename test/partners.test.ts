import { expect, it } from 'vitest'
import { openApp } from './app.ts'

it('invites members from several searches as partners of a goal, and somebody else by e-mail', async () => {
  const { page, site, path, go } = await openApp({ at: '#/app/user_discover/all' })
  const closeAlert = () => page.getByRole('button', { name: 'OK', exact: true }).tap()
  await go('#/app/goal/partner-goals', () => page.getByText('Invite another success partner').tap())
  await go('#/app/goal/invite-partner/8', () => page.getByText('Learn').tap())

  const opened = page.evaluate(() => new Promise(done => (window.open = address => (done(address), null))))
  await page.getByRole('button', { name: 'Send Invite' }).tap()
  expect(await opened).toMatch(/^mailto:\?subject=Join%20me%20on%20Aimwell&body=Hello.+Join%20me%20here%20%26%20see/)

  const find = async (name: string) => {
    await page.getByPlaceholder('Enter Member Name').fill(name)
    await page.keyboard.press('Enter')
  }
  const ask = page.getByRole('button', { name: 'Request Success Partner' })
  const select = (name: string) => page.locator('a', { hasText: name }).getByRole('button', { name: 'Select' })
  await ask.tap()
  await page.getByText('Please choose at least one member for your goal!').waitFor()
  await closeAlert()
  await find('nobody')
  await page.getByText("We don't know that person.").waitFor()
  await find('Noor')
  await select('Noor Haddad').tap()
  await find('a')
  await select('Kofi Mensah').tap()
  await select('Ana Prado').tap()
  await select('Ana Prado').tap()
  expect(await select('Noor Haddad').getAttribute('aria-pressed')).toBe('true')
  expect(await select('Marco Bellini').count()).toBe(0)

  let answer = (_reply: object) => {}
  site.next('goal/memberInvitePartner', { reply: new Promise<object>(done => (answer = done)) })
  await ask.tap()
  // No more members can be selected while the invitations are being sent, because they wouldn't be invited.
  await page.locator('[inert]').getByPlaceholder('Enter Member Name').waitFor()
  answer({ error_code: 1 })
  await page.getByText('Cannot invite member').waitFor()
  await closeAlert()
  expect(path()).toBe('#/app/goal/invite-partner/8')
  await go('#/app/goal/8', () => ask.dblclick())
  expect(site.asked('goal/memberInvitePartner')).toEqual([
    { sIds: '12,7', iGoalId: '8' },
    { sIds: '12,7', iGoalId: '8' },
  ])
})

it('chooses which goals a partner sees', async () => {
  const { page, site, path, go } = await openApp({ at: '#/app/user_discover/all' })
  await go('#/app/goal-user-partner/2', () => page.getByRole('link', { name: 'Ana Prado', exact: true }).tap())
  await page.getByText('Run a half marathon').waitFor()
  expect(await page.getByText('Sleep well').count()).toBe(0)
  await page.getByRole('button', { name: 'Choose the goals' }).tap()
  const goal = page.getByRole('switch', { name: 'Sleep well' })
  site.next('goal/updatePartnerGoal', 'refuse')
  await goal.tap()
  await page.getByText('The site refused this.').waitFor()
  await page.getByRole('button', { name: 'OK', exact: true }).tap()
  expect(await goal.getAttribute('aria-checked')).toBe('false')
  await goal.tap()
  await expect.poll(() => site.asked('goal/updatePartnerGoal')[1]).toEqual({ iGoalId: 11, bChecked: true, iUserId: 2 })
  expect(path()).toBe('#/app/goal-user-partner/2')

  // On the screen of a goal, the row links to the partner's profile, but the switch in it must not.
  await go('#/app/goal/7')
  await page.getByRole('button', { name: 'Choose who sees this goal' }).tap()
  await page.getByRole('switch', { name: 'Ana Prado' }).tap()
  await expect.poll(() => site.asked('goal/updatePartnerGoal')).toHaveLength(3)
  expect(path()).toBe('#/app/goal/7')

  await go('#/app/goal-user-partner/2')
  await go('#/app/goal-partner/13', () => page.getByText('Read twelve books').tap())
  await go('#/app/goal-user-partner/2', () => page.getByRole('button', { name: 'Back' }).tap())
})
