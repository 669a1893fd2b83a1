import { expect, it } from 'vitest'
import { openApp } from './app.ts'

it('answers a question from a notification in the journal, and edits, deletes and comments on entries', async () => {
  const { page, site, go } = await openApp({ at: '#/app/goals' })
  const tap = (name: string) => page.getByRole('button', { name, exact: true }).tap()
  await tap('More')
  await page.getByRole('button', { name: 'Notifications' }).tap()
  await go('#/app/goal/journal/add/question/1', () => page.getByText('A question for you').first().tap())
  const question = await page.getByRole('heading', { name: 'What would you do' }).innerText()
  const text = page.getByRole('textbox', { name: 'Start writing' })
  await text.fill('Sing <b>loud</b>')
  await go('#/app/goal/journals', () => tap('Save'))
  expect(site.asked('goal/journalAdd')).toEqual([
    { sType: 'self_examination', iId: '1', sTitle: question, sDescription: 'Sing <b>loud</b>' },
  ])

  const row = page.getByRole('listitem').first()
  await go(/journal\/detail/, () => row.getByText('Sing <b>loud</b>').tap())
  await expect.poll(() => text.inputValue()).toBe('Sing <b>loud</b>')
  await text.fill('Dance')
  site.next('goal/journalEdit', 'refuse')
  await tap('Save')
  await tap('OK')
  await page.locator('ion-alert').waitFor({ state: 'detached' })
  site.next('goal/journalEdit', 'slow')
  await go('#/app/goal/journals', async () => {
    await tap('Save')
    // The text can't be edited while it's being saved, because such changes would be lost.
    await text.tap({ force: true })
    await page.keyboard.type('!')
    expect(await text.inputValue()).toBe('Dance')
  })
  await go(/journal\/detail/, () => row.getByText('Dance').tap())
  await tap('Actions')
  await tap('Delete Post')
  await go('#/app/goal/journals', () => tap('OK'))
  await go(/journal\/detail/, () => row.getByText('The river in the morning').tap())
  await tap('Actions')
  await go(/journal\/edit/, () => tap('Edit Entry'))
  await page.getByLabel('Title').fill('The river at noon')
  site.next('goal/journalItemEdit', 'slow')
  await go(/journal\/detail/, () => tap('Save'))
  // The old text must not be there to be edited until the new one has loaded.
  expect(await text.count()).toBe(0)
  await page.getByText('The river at noon').waitFor()
  await tap('Actions')
  await go(/journal\/comment/, () => tap('Comments'))
  await page.getByRole('button', { name: 'Back to Entry' }).waitFor()
})

it('pastes several lines into an entry in one step, with all of their spaces', async () => {
  const { page } = await openApp({ at: '#/app/goal/journal/edit/502' })
  const text = page.getByRole('textbox', { name: 'Start writing' })
  await text.tap()
  const paste = (pasted: string) =>
    text.evaluate((box, pasted) => {
      const clipboardData = new DataTransfer()
      clipboardData.setData('text/plain', pasted)
      let steps = 0
      box.addEventListener('input', () => steps++)
      box.dispatchEvent(new ClipboardEvent('paste', { clipboardData, cancelable: true }))
      return steps
    }, pasted)
  await text.evaluate(box => getSelection()!.collapse(box, 0))
  // The whole text is read after each step. With one step for each line, a long text would take minutes.
  expect(await paste('First <b>\n  Second \n')).toBe(1)
  await page.keyboard.type('word')
  // Before other words, the last line break counts.
  await page.keyboard.press('Home')
  await paste('Between\n')
  const lines = 'First <b>\nBetween\n  Second word'
  expect((await text.innerText()).replaceAll('\u00a0', ' ')).toContain(lines)
  // Selected words are replaced, so they don't count, although the cursor may be before them.
  for (const key of ['Control+Home', 'End', 'Shift+Home']) await page.keyboard.press(key)
  await paste('One\n')
  await page.keyboard.type('!')
  expect(await text.innerText()).toContain('One!\nBetween')
})

it('moves from the title to the text with the Enter key, and opens an entry without a title', async () => {
  const { page, site, go } = await openApp({ at: '#/app/goal/journal/add' })
  await page.locator('textarea:focus').waitFor()
  await page.keyboard.type('At the lake')
  await page.keyboard.press('Enter')
  await page.keyboard.type('We swam.')
  await go('#/app/goal/journals', () => page.getByRole('button', { name: 'Save' }).tap())
  expect(site.asked('goal/journalAdd')).toEqual([{ sType: 'journal', sTitle: 'At the lake', sDescription: 'We swam.' }])
  await go(/journal\/detail/, () => page.getByText('Too tired to find a title').first().tap())
  await page.getByRole('button', { name: 'Actions' }).tap()
})

it('restores an unfinished entry exactly as it was typed, even with HTML tags in it', async () => {
  const { page, site, go } = await openApp({ at: '#/app/goal/journal/add' })
  const text = page.getByRole('textbox', { name: 'Start writing' })
  await page.getByLabel('Title').fill('Learned')
  await text.fill('Each <template> has its </template> & a name')
  await go('#/app/goal/journals')
  await go('#/app/goal/journal/add')
  await expect.poll(() => text.inputValue()).toBe('Each <template> has its </template> & a name')
  await text.fill('Each <b> has its </b>')
  await go('#/app/goal/journals', () => page.getByRole('button', { name: 'Save' }).tap())
  expect(site.asked('goal/journalAdd')[0]!.sDescription).toBe('Each <b> has its </b>')
})

it('keeps the current line visible when the keyboard covers half of the screen', async () => {
  const { page } = await openApp({ at: '#/app/goal/journal/add' })
  await page.getByRole('textbox', { name: 'Start writing' }).fill('A line\n'.repeat(60))
  await page.setViewportSize({ width: 390, height: 420 })
  const countBelow = () =>
    page.evaluate(async () => {
      const area = await document.querySelector('ion-content')!.getScrollElement()
      return area.scrollHeight - area.scrollTop - area.clientHeight
    })
  await expect.poll(countBelow).toBeLessThan(60)
})
