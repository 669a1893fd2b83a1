import { expect, it } from 'vitest'
import { openApp } from './app.ts'

it('adopts a plan at the second try, and asks whether to share the new goal', async () => {
  const { page, site, go } = await openApp({ at: '#/app/goal/my-goals' })
  await page.getByRole('button', { name: 'Add Goal' }).tap()
  await go('#/app/goal/adopt-plan', () => page.getByRole('button', { name: 'Browse Goal Maps' }).tap())
  await page.getByRole('tab', { name: 'Learning' }).tap()
  const plan = page.getByRole('article').filter({ hasText: 'Read twelve books in a year' })
  await plan.getByRole('button', { name: 'VIEW' }).tap()
  await plan.getByText('Twenty pages before you sleep').waitFor()

  const adopt = plan.getByRole('button', { name: 'Adopt This Plan' })
  site.next('goal/addGoalAdopt', 'refuse')
  await adopt.tap()
  await page.getByText('The site refused this.').waitFor()
  await page.getByRole('button', { name: 'OK', exact: true }).tap()
  await go(/goal\/\d+\/1$/, () => adopt.dblclick())
  await page.getByRole('button', { name: 'No thanks' }).tap()
  const task = page.getByText('Twenty pages before you sleep')
  await task.waitFor()
  expect(site.asked('goal/addGoalAdopt')).toHaveLength(2)

  // An iPhone that is short of memory does this. The member isn't asked again.
  await page.reload()
  await task.waitFor()
  await page.waitForLoadState('networkidle')
  expect(await page.getByRole('button', { name: 'No thanks' }).count()).toBe(0)
})

it('adopts a plan for a new team, and skips the questions about it when the member goes back', async () => {
  const { page, site, path, go } = await openApp({ at: '#/app/goals' })
  await go('#/app/adopt-goal-type/group')
  const plan = page.getByRole('article').filter({ hasText: 'Ask for more money' })
  await plan.getByRole('button', { name: 'VIEW' }).tap()
  await go(/choose-plan/, () => plan.getByRole('button', { name: 'Adopt This Plan' }).tap())
  await go(/create-team/, () => page.getByRole('button', { name: 'Team Goal' }).tap())
  await page.getByLabel('Add New Team Name').fill('Ana & Joana')
  await go(/goal\/\d+\/1$/, () => page.getByRole('button', { name: 'OK' }).tap())
  expect(site.asked('goal/addTeamGoal')).toEqual([{ iCategoryId: '1', sTeamName: 'Ana & Joana' }])

  await page.getByRole('button', { name: 'No thanks' }).tap()
  await page.getByRole('button', { name: 'Back' }).tap()
  await expect.poll(path).toBe('#/app/adopt-goal-type/group')
})
