import type { Page } from 'playwright-core'
import { expect, it } from 'vitest'
import { openApp } from './app.ts'

async function closeAlert(page: Page) {
  await page.getByRole('button', { name: 'OK', exact: true }).tap()
  await page.locator('ion-alert').waitFor({ state: 'detached' })
}

it('creates a team and its first goal, and then shows "Discussions" in the menu at once', async () => {
  const { page, site, path, go } = await openApp({
    at: '#/app/goals',
    prepare: site => (site.members[0]!.bTeamGoal = false),
  })
  const discussions = page.getByRole('button', { name: 'Discussions' })
  const save = page.getByRole('button', { name: 'Save', exact: true })
  await page.getByRole('button', { name: 'More' }).first().tap()
  await go('#/app/goal/add/new-team', () => page.getByRole('button', { name: 'Create New Team' }).tap())
  await save.tap()
  await page.getByText('Please input your team name').waitFor()
  await closeAlert(page)
  await page.getByPlaceholder('Get started').fill('Fish & <b>chips</b>')
  await page.getByLabel('Account Type').selectOption('Sports')
  await go(/goal\/add\/team\/\d+$/, () => save.dblclick())
  await page.getByText('Created Successfully!').waitFor()
  expect(site.asked('goal/addTeamGoal')).toEqual([{ sTeamName: 'Fish & <b>chips</b>', iCategoryId: 2 }])
  const [iTeamId] = /\d+$/.exec(path())!

  const title = page.getByPlaceholder('Joana, enter your new goal here…')
  await title.fill('Open a second shop')
  site.next('goal/addGoalForTeam', 'refuse')
  await save.tap()
  await page.getByText('The site refused this.').waitFor()
  await closeAlert(page)
  expect(await title.inputValue()).toBe('Open a second shop')
  await go(/goal\/\d+\/1$/, () => save.tap())
  expect(site.asked('goal/addGoalForTeam')[1]).toEqual({ sTitle: 'Open a second shop', iTeamId, iPrivacy: 1 })
  await page.getByText('No thanks').tap()
  await discussions.waitFor()

  await page.getByRole('button', { name: 'Quick links' }).tap()
  await go(`#/app/team_goal/${iTeamId}`, () => page.getByText('Fish & <b>chips</b>').tap())
  await page.getByText('Open a second shop').waitFor()
})

it('invites people to a team, gives an invited member more rights, and withdraws other invitations', async () => {
  const { page, site, go } = await openApp({ at: '#/app/team_goal/1' })
  const choose = async (line: string) => {
    await page.getByRole('button', { name: 'Team menu' }).tap()
    await page.getByRole('button', { name: line, exact: true }).tap()
  }
  const goBack = () => page.getByRole('button', { name: 'Back' }).tap()
  await go(/app\/goal\/\d+$/, () => page.getByText('Plant a garden').tap())
  await go('#/app/team_goal/1', goBack)
  await go('#/app/team_goal_focus/1', () => choose('This Week'))
  await go('#/app/team_goal_progress/1', () => choose('Progress'))
  await go('#/app/team_goal/1', goBack)

  await go('#/app/team_goal_invite/1', () => choose('Invite'))
  const email = (number: number) => page.getByLabel(`Email ${number}`)
  const send = page.getByRole('button', { name: 'Send Invites' })
  await email(3).fill('ana@example.com ')
  await go('#/app/team_goal_current_member/1', () => page.getByRole('tab', { name: 'Members' }).tap())
  await go('#/app/team_goal_invite/1', () => page.getByRole('tab', { name: 'Invite' }).tap())
  await send.tap()
  await page.getByText('The first email can not be empty').waitFor()
  await closeAlert(page)
  await email(1).fill('marco@example')
  await send.tap()
  await page.getByText('Please enter a valid email address!').waitFor()
  await closeAlert(page)
  await email(1).fill('marco@example.com')
  site.next('goal/sendInvite', 'refuse')
  await send.tap()
  await page.getByText('The site refused this.').waitFor()
  await closeAlert(page)
  await send.tap()
  await page.getByText('Invites sent successfully!').waitFor()
  const aEmail = ['marco@example.com', 'ana@example.com'].map(sEmail => ({ sEmail, allowed: 0 }))
  expect(site.asked('goal/sendInvite').slice(1)).toEqual([{ iMethod: 1, iTeamId: '1', aEmail }])
  await go('#/app/team_goal/1', () => page.getByRole('button', { name: 'Got it!' }).tap())

  await go('#/app/team_goal_invite/1', () => choose('Invite'))
  await go('#/app/team_goal_current_member/1', () => page.getByRole('tab', { name: 'Members' }).tap())
  const person = (name: string) => page.getByRole('button', { name })
  // The second tap deselects Marco again.
  for (const name of ['marco@', 'ingrid@', 'pablo@', 'marco@']) await person(name).tap()
  await page.getByRole('switch', { name: 'noor' }).tap()
  await page.getByRole('button', { name: 'Remove Members' }).dblclick()
  await expect.poll(() => person('ingrid@').count()).toBe(0)
  expect(await person('marco@').count()).toBe(1)
  expect(site.asked('goal/removeMembersInvite')).toEqual([{ iTeamId: '1', aUser: [6, 13] }])
  expect(site.asked('goal/upgradePermissionOnTeam')).toEqual([{ iUserId: 12, iTeamId: '1', allowed: 1 }])
})
