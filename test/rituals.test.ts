import type { Page } from 'playwright-core'
import { expect, it } from 'vitest'
import { openApp } from './app.ts'

const closeAlert = async (page: Page, text = 'The site refused this.') => {
  await page.locator('ion-alert').getByText(text).waitFor()
  await page.getByRole('button', { name: 'OK', exact: true }).tap()
  await page.locator('ion-alert').waitFor({ state: 'detached' })
}

it('adds, edits and deletes entries of the road map', async () => {
  const { page, site, go } = await openApp({ at: '#/app/affirmations-ideas' })
  const adopt = page.getByText('Adopt This').first()
  await go('#/app/roadmaps/affirmations', () => adopt.tap())
  await go('#/app/affirmations-ideas', () => page.getByRole('button', { name: 'Back' }).tap())
  // A trial only waits until the button can be tapped again.
  await adopt.tap({ trial: true })
  await go('#/app/roadmaps/affirmations')
  const sDescription = 'I am calm & I stay calm.'
  expect(site.asked('goal/saveRoadmap')).toEqual([{ sType: 'affirmations', sDescription }])
  await page.getByRole('button', { name: 'Action Items' }).tap()
  await page.getByText('Ask Tomás & Léa for a date <3').waitFor()
  // Waits until the screen has scrolled to the section that was opened.
  await page.waitForTimeout(500)
  await page.getByRole('button', { name: 'Meditation' }).tap()
  const meditation = page.getByRole('textbox', { name: 'Meditation' })
  const affirmations = page.getByRole('textbox', { name: 'Affirmations' })
  await meditation.fill('Not yet sent')
  await affirmations.press('Enter')
  await closeAlert(page, 'Affirmations cannot be empty!')

  await affirmations.fill(' I <b>can</b> ')
  site.next('goal/saveRoadmap', 'refuse')
  await affirmations.press('Enter')
  await closeAlert(page)
  expect(await affirmations.inputValue()).toBe('I <b>can</b>')
  await page.getByRole('button', { name: 'Save' }).last().tap()
  const row = page.getByRole('listitem').filter({ hasText: 'I <b>can</b>' })
  await row.getByRole('button', { name: 'Actions' }).tap()
  expect([await affirmations.inputValue(), await meditation.inputValue()]).toEqual(['', 'Not yet sent'])
  expect(site.asked('goal/saveRoadmap').at(-1)).toEqual({
    sType: 'affirmations',
    sDescription: 'I <b>can</b>',
    affirmations: 'I <b>can</b>',
    meditation: 'Not yet sent',
  })

  for (const [text, button] of [
    ['I think better of it', 'Cancel'],
    ['I will', 'Save'],
  ]) {
    await row.getByRole('button', { name: 'Edit' }).tap()
    await page.getByLabel('Description').fill(text!)
    await page.getByRole('button', { name: button }).last().tap()
    await page.getByLabel('Description').waitFor({ state: 'detached' })
  }
  const changed = page.getByRole('listitem').filter({ hasText: 'I will' })
  await changed.getByRole('button', { name: 'Actions' }).tap()
  await changed.getByRole('button', { name: 'Delete' }).tap()
  await closeAlert(page, 'Are you sure you want to delete this item?')
  await changed.waitFor({ state: 'detached' })
  expect(await page.getByText('I think better').count()).toBe(0)
})

it('loses no answer of the Check Point when the answers are saved to the journal', async () => {
  const { page, site, go } = await openApp({ at: '#/app/goals' })
  const saveAnswer = 'goal/saveCheckpoint'
  const saveToJournal = 'goal/saveToJournal'
  const thanks = page.getByRole('button', { name: 'Whom do I want to thank?' })
  const box = page.getByRole('textbox', { name: 'Whom do I want to thank?' })
  const save = page.getByRole('button', { name: 'SAVE TO MY JOURNAL' })
  const answers = () => site.asked(saveAnswer).map(({ sDescription }) => sDescription)

  // The answer is refused after the member has left the screen. On the next visit it's in its box again.
  await go('#/app/checkpoints')
  await thanks.tap()
  await box.fill('Ana')
  site.next(saveAnswer, 'refuse')
  await go('#/app/goals', () => page.evaluate(() => void document.dispatchEvent(new Event('backbutton'))))
  await expect.poll(answers).toEqual(['Ana'])
  await closeAlert(page)
  await go('#/app/checkpoints')
  await expect.poll(() => box.inputValue()).toBe('Ana')
  // Boxes also save when they lose the focus. They must not do so when an alert takes it.
  site.next(saveAnswer, 'refuse')
  await box.press('Enter')
  await closeAlert(page)
  expect(answers()).toEqual(['Ana', 'Ana'])

  site.next(saveAnswer, 'slow')
  await box.press('Enter')
  await box.blur()
  // Gives the app time to handle the "blur" event. No member would continue typing sooner.
  await page.evaluate(() => new Promise(done => setTimeout(done, 50)))
  await box.fill('Marco')
  site.next(saveAnswer, 'refuse')
  await save.tap()
  await closeAlert(page)
  await save.waitFor()
  expect(answers()).toEqual(['Ana', 'Ana', 'Ana', 'Marco'])
  expect(site.asked(saveToJournal)).toEqual([])

  site.next(saveToJournal, 'refuse')
  await save.tap()
  await closeAlert(page)
  expect(answers()).toHaveLength(5)
  expect(await page.getByRole('listitem').allInnerTexts()).toEqual(['Marco', 'Ana'])
  await box.fill('Léa')
  // The member looks at another app, which takes the focus. The browser of the tests never loses it by itself.
  await box.evaluate(async input => {
    document.hasFocus = () => false
    input.dispatchEvent(new Event('blur'))
    await new Promise(done => setTimeout(done, 50))
  })
  expect(answers()).toHaveLength(5)
  await save.tap()
  await page.getByText('Saved to your journal').waitFor()
  expect(answers().at(-1)).toBe('Léa')
  expect(await page.getByRole('listitem').count()).toBe(0)
})
