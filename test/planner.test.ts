import type { Page } from 'playwright-core'
import { expect, it } from 'vitest'
import { openApp, swipe } from './app.ts'

const titles = (page: Page) => page.locator('.title').allTextContents()

it('adds a to-do, completes it, undoes that, and completes it again', async () => {
  const { page, site } = await openApp({ at: '#/app/goals' })
  await page.getByRole('button', { name: 'To-do', exact: true }).click()
  await page.getByRole('textbox').fill('Buy shoes <i>')
  await page.keyboard.press('Enter')
  const row = page.getByRole('button', { name: 'Buy shoes <i>' })
  await row.waitFor()
  const before = await titles(page)
  expect(before[0]).toBe('Buy shoes <i>')
  expect(site.asked('goal/todoSave')).toEqual([{ title: 'Buy shoes <i>' }])

  await swipe(row, 60, 120)
  expect(site.asked('goal/todoComplete')).toEqual([])
  // The row at the top of the screen comes back into sight, and not above the screen's edge.
  await row.evaluate(row => row.scrollIntoView())
  const getY = async () => Math.round((await row.boundingBox())!.y)
  const y = await getY()
  await swipe(row, 200)
  await page.getByText('“Buy shoes <i>” was completed').tap()
  await expect.poll(() => titles(page)).toEqual(before)
  await expect.poll(getY).toBeGreaterThanOrEqual(y)

  await swipe(row, 200)
  await page.getByText('was completed').waitFor()
  await page.getByText('was completed').waitFor({ state: 'hidden' })
  expect(await titles(page)).toEqual(before.slice(1))
  const item_id = String(site.asked('goal/removecompletetodo')[0]!.item_id)
  expect(site.asked('goal/todoComplete')).toEqual([{ item_id }, { item_id }])
})

it('completes the swiped row even if the list moves it during the swipe', async () => {
  const { page, site } = await openApp({ at: '#/app/goals' })
  const row = page.locator('.swipe-row', { hasText: 'First 10 km' })
  await row.scrollIntoViewIfNeeded()
  const { x, y } = (await row.boundingBox())!
  const session = await page.context().newCDPSession(page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...way: number[]) =>
    session.send('Input.dispatchTouchEvent', { type, touchPoints: way.map(way => ({ x: x + 60 + way, y: y + 20 })) })
  await touch('touchStart', 0)
  await touch('touchMove', 40)
  // Moves the row to the end, as happens when the list is loaded again in another order.
  await row.evaluate(row => row.closest('ul')!.append(row.closest('li')!))
  await touch('touchMove', 200)
  await touch('touchEnd')
  await row.waitFor({ state: 'detached' })
  expect(site.asked('goal/doCompleteMilestoneGoal')).toHaveLength(1)
  // After the message has disappeared, "Undo" is still there, for members who read slowly.
  await page.getByText('was completed').waitFor({ state: 'detached' })
  await page.getByRole('button', { name: 'Undo' }).tap()
  await row.waitFor()
})

it('moves a swiped row back if the site refuses or can not be reached', async () => {
  const { page, site } = await openApp({ at: '#/app/goals' })
  const row = page.getByRole('button', { name: 'First 10 km' })
  await row.waitFor()
  const { x } = (await row.boundingBox())!
  const failures = [() => site.next('goal/doCompleteMilestoneGoal', 'refuse'), () => page.context().setOffline(true)]
  for (const fail of failures) {
    await fail()
    await swipe(row, 200)
    await page.getByRole('button', { name: 'OK', exact: true }).click()
    await expect.poll(async () => (await row.boundingBox())!.x).toBe(x)
  }
})

it('changes the status of habits, and edits and deletes a to-do', async () => {
  const { page, site } = await openApp({ at: '#/app/goals' })
  for (const [name, action] of [
    ['stretching', 'Skip'],
    ['Read before', 'Not done'],
  ]) {
    await page.getByRole('button', { name }).click()
    await page.getByRole('button', { name: action, exact: true }).click()
    await page.getByRole('button', { name }).waitFor({ state: 'hidden' })
  }
  expect(site.asked('goal/changeStatusHabit').map(({ status }) => status)).toEqual(['skiped', 'canceled'])
  await page.getByRole('button', { name: /undo/i }).tap()
  await page.getByRole('button', { name: 'Read before' }).waitFor()

  const row = page.getByRole('button', { name: 'Tea & cake' })
  await row.click()
  await page.getByRole('button', { name: 'Edit' }).click()
  await expect.poll(() => page.getByRole('textbox').inputValue()).toBe('Tea & cake for Léa')
  await page.getByRole('textbox').fill('Tea\n& biscuits')
  // The phone ends the app, and the unsaved title is there again.
  await page.reload()
  await row.click()
  await page.getByRole('button', { name: 'Edit' }).click()
  await expect.poll(() => page.getByRole('textbox').inputValue()).toBe('Tea\n& biscuits')
  await page.getByRole('button', { name: 'Save' }).click()
  const changed = page.getByRole('button', { name: 'Tea & biscuits' })
  await changed.click()
  // The box shows the known text at once. It doesn't wait for the response, because members may start typing before that.
  site.next('goal/formedit', 'slow')
  await page.getByRole('button', { name: 'Edit' }).click()
  expect(await page.getByRole('textbox').inputValue()).toBe('Tea\n& biscuits')
  await page.getByRole('button', { name: 'Cancel' }).click()
  // A title that was changed elsewhere is closed without a question, because the member hasn't entered it.
  const sTitle = 'Tea, biscuits, and whatever else there is in the cupboard'
  site.next('goal/formedit', { reply: { sTitle } })
  await changed.click()
  await page.getByRole('button', { name: 'Edit' }).click()
  await expect.poll(() => page.getByRole('textbox').inputValue()).toBe(sTitle)
  await page.getByRole('button', { name: 'Cancel' }).click()
  await changed.click()
  await page.getByRole('button', { name: 'Delete' }).click()
  await page.getByText('Are you sure').waitFor()
  await page.locator('[aria-busy=true]').waitFor({ state: 'detached' })
  await page.getByRole('button', { name: 'OK', exact: true }).click()
  await changed.waitFor({ state: 'hidden' })
})

it('sets a reminder for a to-do', async () => {
  const { page, site } = await openApp({ at: '#/app/goals' })
  const row = page.getByRole('button', { name: 'Tea & cake' })
  await row.click()
  site.next('goal/todoReminderGet', 'refuse')
  await page.getByRole('button', { name: 'Reminder' }).click()
  await page.getByRole('radio', { name: 'Tomorrow' }).click()
  await page.getByRole('radio', { name: 'Evening' }).click()
  await page.getByRole('button', { name: 'Edit' }).click()
  await page.getByRole('button', { name: 'Cancel' }).click()
  // The member scrolls on while the reminder is being saved, and stays there.
  site.next('goal/todoReminderSave', 'slow')
  await page.locator('header').getByRole('button', { name: 'Done' }).click()
  const lastItem = page.getByText('Meet about the second one')
  await lastItem.evaluate(item => item.scrollIntoView())
  const evening = page.getByRole('radio', { name: 'Evening' })
  await evening.waitFor({ state: 'detached' })
  await page.waitForTimeout(500)
  expect((await lastItem.boundingBox())!.y).toBeLessThan(844)

  await row.getByText('Tomorrow 5:00 PM').waitFor()
  await row.click()
  await page.getByRole('button', { name: 'Reminder' }).click()
  await evening.waitFor()
  await page.evaluate(() => void document.dispatchEvent(new Event('backbutton')))
  await evening.waitFor({ state: 'detached' })
  const date = new Date()
  date.setDate(date.getDate() + 1)
  const day = [date.getFullYear(), date.getMonth() + 1, date.getDate()].map(part => String(part).padStart(2, '0'))
  expect(site.asked('goal/todoReminderSave')).toMatchObject([{ date: day.join('-'), time: '17:00:00' }])
})
