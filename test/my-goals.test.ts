import { expect, it } from 'vitest'
import { openApp, swipe } from './app.ts'

it('creates a goal from its title, and does not lead back to it from the list of all goals', async () => {
  const { page, site, path, go } = await openApp({ at: '#/app/goals' })
  await go('#/app/goal/my-goals')
  await page.getByRole('button', { name: 'Add Goal' }).tap()
  const title = page.getByPlaceholder('e.g., Run a marathon')
  await title.fill('Sing in a <b>choir</b>')
  site.next('goal/addGoal', 'refuse')
  await title.press('Enter')
  await page.getByText('The site refused this.').waitFor()
  await page.getByRole('button', { name: 'OK', exact: true }).tap()
  expect(await title.inputValue()).toBe('Sing in a <b>choir</b>')

  await go(/goal\/\d+\/1$/, async () => {
    await title.press('Enter')
    await expect.poll(() => site.asked('goal/addGoal').length).toBe(2)
    await page.keyboard.press('Enter')
  })
  expect(site.asked('goal/addGoal')).toHaveLength(2)
  expect(site.asked('goal/addGoal')[1]).toEqual({ sTitle: 'Sing in a <b>choir</b>', iPersonalCategoryId: '' })
  await page.getByRole('button', { name: 'No thanks' }).tap()

  await go('#/app/goal/my-goals', () => page.getByRole('button', { name: 'Back' }).tap())
  await go(/goal\/\d+$/, () => page.getByText('Sing in a <b>choir</b>').tap())
  await go('#/app/goal/my-goals', () => page.getByRole('button', { name: 'Back' }).tap())
  await page.getByRole('button', { name: 'Back' }).tap()
  await expect.poll(path).toBe('#/app/goals')
})

it("loads this week's list again on a new day, even if the screen stays on overnight", async () => {
  const { page, site, go } = await openApp({ at: '#/app/goals' })
  await page.clock.install()
  await page.reload()
  await go('#/app/goal/my-goal-forcus')
  const countLoads = () => site.asked('goal/forcusGoalFetch').length
  // The list has one page, and the request for the next one finds no more rows.
  await expect.poll(countLoads).toBe(2)
  await page.clock.fastForward(24 * 3600_000)
  await expect.poll(countLoads, { timeout: 10_000 }).toBeGreaterThan(2)
})

it("completes and reopens one of several tasks in this week's list", async () => {
  const { page, site } = await openApp({ at: '#/app/goal/my-goal-forcus' })
  const done = 'goal/doCompleteMilestoneGoal'
  const walk = page.locator('.swipe-row', { hasText: 'Walk for half an hour' })
  const check = walk.getByRole('checkbox')
  await page.getByText('Leave the phone in the kitchen').waitFor()

  site.next(done, 'refuse')
  await swipe(walk, 200)
  await page.getByText('The site refused this.').waitFor()
  await page.getByRole('button', { name: 'OK', exact: true }).tap()
  for (const isDone of ['true', 'false']) {
    await swipe(walk, 200)
    await expect.poll(() => check.getAttribute('aria-checked')).toBe(isDone)
  }
  expect(site.asked(done).map(({ status }) => status)).toEqual(['complete', 'complete', ''])

  // Another member of the team has deleted the task.
  const data = { iMilestoneId: site.asked(done)[0]!.item_id }
  await site.handle({ api: 'goal/taskDelete', method: 'POST', token: 'sample-token', data })
  await swipe(walk, 200)
  await page.getByText('This can not be found.').waitFor()
  await expect.poll(() => walk.count()).toBe(0)
})
