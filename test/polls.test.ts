import { expect, it } from 'vitest'
import { openApp } from './app.ts'

it('votes in a poll at the second try, and shows the result and who has voted', async () => {
  const { page, site, go } = await openApp({ at: '#/app/polls' })
  const answer = (name: string) => page.getByRole('radio', { name })
  const result = page.getByRole('button', { name: 'Show Result' })
  site.next('poll/detail', 'slow')
  await go('#/app/poll/801', () => page.getByRole('heading', { name: 'When do you plan your week?' }).tap())
  // A second, impatient tap must not hit an answer that appears under the finger just then.
  const [x, y] = [100, 348]
  await page.touchscreen.tap(x, y)
  // Resolves as soon as the answers are drawn, and tells whether one of them is where the member has tapped.
  const isHit = page.evaluate(
    ([x, y]) =>
      new Promise(done =>
        new MutationObserver((_, observer) => {
          if (!document.querySelector('[role=radio]')) return
          observer.disconnect()
          setTimeout(() => done(!!document.elementFromPoint(x!, y!)?.closest('[role=radio]')))
        }).observe(document.body, { childList: true, subtree: true }),
      ),
    [x, y],
  )
  await answer('On Monday morning').waitFor()
  expect(await isHit).toBe(false)

  let refuse!: (reply: object) => void
  site.next('poll/vote', { reply: new Promise(done => (refuse = done)) })
  await answer('Day by day').tap()
  await expect.poll(() => answer('Day by day').getAttribute('aria-checked')).toBe('true')
  expect(await answer('On Monday morning').isDisabled()).toBe(true)
  // The response that refuses the vote also contains the changed answers of the poll.
  const aOptions = ['Never', 'Day by day'].map((sOptionTitle, i) => ({ iOptionId: 8011 + i, sOptionTitle }))
  site.next('poll/detail', { change: poll => ({ ...(poll as object), aOptions }) })
  refuse({ error_code: 1, error_message: 'The answers have changed.', result: { aOptions } })
  await page.getByText('The answers have changed.').waitFor()
  await page.getByRole('button', { name: 'OK' }).tap()
  await answer('Never').waitFor()
  expect(await answer('Day by day').getAttribute('aria-checked')).toBe('false')

  await answer('Day by day').tap()
  await page.getByText('Voted successfully.').waitFor()
  const vote = { iPollId: 801, iOptionId: 8012 }
  expect(site.asked('poll/vote')).toEqual([vote, vote])
  expect(await result.getAttribute('aria-expanded')).toBe('true')
  await page
    .getByText(/^\d+ votes? \(\d+%\)$/)
    .first()
    .waitFor()
  await go('#/app/poll/801/voters', () => page.getByRole('link', { name: '12 Members Voted' }).tap())
  await page.getByRole('link', { name: 'Joana Reis' }).waitFor()
})

it('creates a poll, changes its privacy, and closes it', async () => {
  const { page, site, go, path } = await openApp({ at: '#/app/polls' })
  const tap = (name: string) => page.getByRole('button', { name, exact: true }).tap()
  const save = async (fault: string) => {
    await tap('Save')
    await page.getByText(fault).first().waitFor()
    await tap('OK')
    await page.locator('ion-alert').waitFor({ state: 'detached' })
  }
  await go('#/app/polls/add', () => page.getByRole('link', { name: 'Add' }).tap())
  await page.getByLabel('Poll Title').fill(' ')
  await save('Poll title is required.')
  await page.getByLabel('Poll Title').fill('Tea & cake?')
  await page.getByLabel('Answer 1', { exact: true }).fill('Tea ')
  await tap('Add answer')
  await page.getByLabel('Answer 3', { exact: true }).fill('Cake <3')
  await save('Answer can not be empty!')
  await page.locator(':focus[aria-label="Answer 2"]').waitFor()
  await tap('Remove answer 2')
  expect(await page.getByRole('button', { name: 'Remove answer 2' }).isDisabled()).toBe(true)
  await page.getByLabel('Answer 2', { exact: true }).press('Enter')
  await go(/^#\/app\/poll\/\d+$/, () => tap('Save'))
  expect(site.asked('poll/create')).toEqual([
    {
      sTitle: 'Tea & cake?',
      sDescription: '',
      aOptions: ['Tea ', 'Cake <3'],
      auth_view: 'everyone',
      auth_comment: 'everyone',
      iSearch: 1,
    },
  ])

  const poll = path()
  const answer = page.getByRole('radio', { name: 'Cake <3' })
  expect(await answer.isEnabled()).toBe(true)
  await tap('Actions')
  await go(/edit/, () => tap('Edit Privacy'))
  await page.getByLabel('Comment Privacy').selectOption('Only Me')
  await go(poll, () => tap('Save'))
  expect(site.asked('poll/edit')).toMatchObject([{ auth_view: 'everyone', auth_comment: 'owner' }])
  await tap('Actions')
  await tap('Close Poll')
  await tap('OK')
  await expect.poll(() => answer.isDisabled()).toBe(true)
  await go('#/app/polls', () => page.getByRole('button', { name: 'Back' }).tap())
  await page.getByRole('link', { name: 'Tea & cake?' }).getByLabel('Closed').waitFor()
})
