import { expect, it } from 'vitest'
import { openApp } from './app.ts'

it('opens the settings of a goal from its menu, and returns to the same screen of the goal after each', async () => {
  const { page, site, path, go } = await openApp({ at: '#/app/goals' })
  await go('#/app/goal/11/1')
  await page.getByRole('button', { name: 'No thanks' }).tap()
  const open = async (line: string, screen: string) => {
    await page.getByRole('button', { name: 'Goal menu' }).tap()
    await go(`#/app/${screen}/11`, () => page.getByRole('button', { name: line }).tap())
  }
  const save = () => page.getByRole('button', { name: 'Save' }).tap()
  const closeAlert = () => page.getByRole('button', { name: 'OK', exact: true }).tap()

  await open('Goal Summary', 'goal/edit/summary')
  const why = page.getByLabel('Why is this goal important to you?')
  await why.fill('  ')
  await save()
  await page.getByText('Please input Required field (Why is this goal important to you?)').first().waitFor()
  await closeAlert()
  await why.fill('To wake up\nrested')
  await go('#/app/goal/11/1', save)
  expect(site.asked('goal/goalSaveSummary')).toMatchObject([
    { iGoalId: '11', aFields: [{ value: 'To wake up\nrested', iOrder: 1 }, { value: '' }, { value: 'Ana\nMarco' }] },
  ])

  await open('Edit Completion Date', 'goal/edit/date')
  // Finds the field by its visible label, because filled fields would look alike without labels. The digit is an Arabic one,
  // which some keyboards type.
  await page.getByText('Month', { exact: true }).fill('٣')
  // Corrects the first digit.
  await page.getByLabel('Day').fill('27')
  await page.getByLabel('Day').press('Home')
  await page.keyboard.press('Delete')
  await page.keyboard.press('1')
  await page.getByLabel('Year').fill('2031')
  site.next('goal/goalSaveDate', 'refuse')
  await save()
  await page.getByText('The site refused this.').waitFor()
  await closeAlert()
  expect(path()).toBe('#/app/goal/edit/date/11')
  await go('#/app/goal/11/1', save)
  await page.getByText('Mar 17, 2031').waitFor()
  expect(site.asked('goal/goalSaveDate')[1]).toEqual({ iGoalId: '11', date: '2031-3-17' })

  await open('Change Goal Photo', 'goal/edit/photo')
  await save()
  await page.getByText('Please select new Goal Photo.').waitFor()
  await closeAlert()
  const chooser = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: 'Reselect Photo' }).tap()
  const picture = await page.screenshot({ type: 'jpeg' })
  await (await chooser).setFiles({ name: 'goal.jpg', mimeType: 'image/jpeg', buffer: picture })
  await page.locator('img[alt="Goal Photo"][src^="blob:"]').waitFor()
  await go('#/app/goal/11/1', save)
  expect(site.asked('goal/goalSavePhoto')).toMatchObject([{ iGoalId: '11' }])

  // The site sends an earlier answer as HTML, and gets it back as it was if it hasn't changed.
  const fields = [{ number: 1, title: 'What held you up?', value: 'Work &amp; travel<br />The rain' }]
  site.next('goal/goalSelf', { reply: { count: 1, fields } }, 2)
  await open('Self-Examination', 'goal/self')
  await expect.poll(() => page.getByLabel('What held you up?').inputValue()).toBe('Work & travel\nThe rain')
  await go('#/app/goal/11/1', save)
  expect(site.asked('goal/goalSaveExamination')).toEqual([{ iGoalId: '11', aFields: fields }])

  await open('Edit Notifications', 'goal_edit_notification')
  await page.getByLabel('Disable all notifications for this goal').tap()
  await go('#/app/goal/11/1', save)
  // The app sends back the fields that it doesn't know, such as `iTemplateId`.
  expect(site.asked('goal/editGoalNotification')).toEqual([{ iGoalId: '11', bIsAgree: true, iTemplateId: 3 }])

  // The menu only has these two for a team's goal.
  await go('#/app/goal_visibility/11')
  await go('#/app/goal/11/1', save)
  await go('#/app/goal/invite/11')
  await page.getByLabel('Add a Name or Email').fill('new@example.com')
  await go('#/app/goal/11/1', () => page.getByRole('button', { name: 'SEND INVITES' }).tap())

  // While the menu is closing, it would receive the back key.
  await page.locator('ion-action-sheet').waitFor({ state: 'detached' })
  // The goal is open at two addresses now: `/11/1`, which is for new goals, and `/11`. Together they count as one step back.
  await go('#/app/goal/11')
  await go('#/app/goals', () => page.evaluate(() => void document.dispatchEvent(new Event('backbutton'))))
})
