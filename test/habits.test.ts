import type { Locator } from 'playwright-core'
import { expect, it } from 'vitest'
import { openApp } from './app.ts'

it('adds a habit, marks a day, writes a note, and renames and removes the habit', async () => {
  const { page, site, go } = await openApp({ at: '#/app/goal/habits' })
  const tap = (name: string, exact = true) => page.getByRole('button', { name, exact }).tap()
  await tap('Habit')
  const title = page.getByRole('textbox', { name: 'Enter your habit here' })
  await title.fill('Sing <loud>')
  site.next('goal/habitAdd', 'refuse')
  await title.press('Enter')
  await tap('OK')
  await page.locator('ion-alert').waitFor({ state: 'detached' })
  await title.press('Enter')
  const row = page.getByRole('listitem').first()
  const streak = row.locator('.streak')
  await row.getByText('Sing <loud>').tap()
  expect((await streak.innerText()).trim()).toBe('0')

  const today = new Date()
  const day = row.locator('[aria-current=date]')
  await day.tap()
  // The phone's back key closes only the menu of the day.
  await page.evaluate(() => void document.dispatchEvent(new Event('backbutton')))
  await page.getByRole('button', { name: 'Did', exact: true }).waitFor({ state: 'detached' })
  await day.tap()
  await tap('Did')
  // The app sends weekday, week and year, from which the site gets the same day.
  await expect.poll(async () => (await streak.innerText()).trim()).toBe('1')
  expect(site.asked('goal/habitDo')).toMatchObject([{ action: '1', year: String(today.getFullYear()) }])
  await tap('Next month')
  expect(await row.locator('.done').count()).toBe(0)
  await tap('Previous month')
  await tap(`${today.getDate()}, Did`)

  await tap('Notes')
  const note = page.getByRole('textbox', { name: 'Enter your note here' })
  await tap('Save')
  await page.getByText('Note can not be empty!').waitFor()
  await tap('OK')
  await page.locator('ion-alert').waitFor({ state: 'detached' })
  await note.fill('In the shower')
  await tap('Save')
  await note.waitFor({ state: 'detached' })
  await row.getByText('In the shower').waitFor()

  await tap('Actions')
  await tap('Edit')
  await expect.poll(() => title.inputValue()).toBe('Sing <loud>')
  await title.fill('Sing&note\nit')
  const read = site.asked('goal/habitFetch').length
  await tap('Save')
  await title.waitFor({ state: 'detached' })
  await go('#/app/friends')
  await go('#/app/goal/habits', () => tap('Back to Habits'))
  // The site sends the line break as `<br />`. The row shows it as a space.
  await expect.poll(() => site.asked('goal/habitFetch').length).toBeGreaterThan(read)
  await row.getByText('Sing&note it', { exact: true }).waitFor()
  // Nothing was edited, so nothing is sent. A request would overwrite a name that was changed on the website meanwhile.
  await tap('Actions')
  await tap('Edit')
  await tap('Save')
  await title.waitFor({ state: 'detached' })
  expect(site.asked('goal/habitEditSave')).toHaveLength(1)
  await tap('Actions')
  await tap('Remove')
  await tap('OK')
  await row.getByText('Ten minutes').waitFor()
})

it('scrolls to a habit that expands at the end of the screen', async () => {
  const { page } = await openApp({ at: '#/app/goal/habits' })
  const habit = page.getByRole('listitem').last()
  await habit.getByRole('button').tap()
  const getTop = async (part: Locator) => (await part.boundingBox())!.y
  const buttonTop = await getTop(page.locator('.float-button'))
  await expect.poll(() => getTop(habit.getByRole('button', { name: /^28/ }))).toBeLessThan(buttonTop - 40)
})
