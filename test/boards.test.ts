import { expect, it } from 'vitest'
import { openApp } from './app.ts'

it('adds a picture to the vision board after a refusal, and saves the post and removes it again', async () => {
  const { page, site, go } = await openApp({ at: '#/app/goal/boards' })
  const tap = (name: string) => page.getByRole('button', { name, exact: true }).tap()
  const picture = { name: 'sea.jpg', mimeType: 'image/jpeg', buffer: await page.screenshot({ type: 'jpeg' }) }
  await go('#/app/goal/board/add', async () => {
    const chooser = page.waitForEvent('filechooser')
    await tap('Photo')
    await (await chooser).setFiles(picture)
  })
  // The picked photo is still in the form after the member has visited another screen.
  await go('#/app/friends')
  await go('#/app/goal/boards')
  await go('#/app/goal/board/add', () => tap('Photo'))
  await page.getByRole('img', { name: 'Photo' }).waitFor()
  await page.getByLabel('Title').fill('A boat <3')
  let answer!: (reply: object) => void
  site.next('goal/boardAdd', { reply: new Promise(done => (answer = done)) })
  await tap('Done')
  await page.getByText(/Uploading \d+%, please wait/).waitFor()
  answer({ error_code: 1, error_message: 'Too many pictures' })
  await page.getByText('Too many pictures').waitFor()
  await tap('OK')
  expect(await page.getByLabel('Title').inputValue()).toBe('A boat <3')
  await go('#/app/goal/boards', () => tap('Done'))
  expect(site.asked('goal/boardAdd')[1]).toMatchObject({ sTitle: 'A boat <3', sCaption: '', iCategoryId: '0' })

  await go(/board\/\d+/, () => page.getByRole('link', { name: 'A boat <3' }).tap())
  await tap('Actions')
  await tap('Save')
  await tap('OK')
  await expect.poll(() => site.asked('goal/postSave').length).toBe(1)
  await page.locator('ion-alert').waitFor({ state: 'detached' })
  await tap('Actions')
  await tap('Remove')
  await go('#/app/goal/boards', () => tap('OK'))
})

it('lists quotes by tab, category and search term', async () => {
  const { page, site } = await openApp({ at: '#/app/goal/clipboards' })
  const posts = page.getByRole('article')
  const asked = () => {
    const { sType, iChannelId, sSearch } = site.asked('goal/clipboardFetch').findLast(({ iPage }) => iPage === '1')!
    return [sType, iChannelId, sSearch]
  }
  const tab = (name: string) => page.getByRole('tab', { name })
  const categories = page.getByRole('combobox', { name: 'Categories' })
  await posts.first().waitFor()
  expect(await tab('New').count()).toBe(0)
  await posts.nth(8).scrollIntoViewIfNeeded()
  await tab('Popular').tap()
  await page.getByRole('heading', { name: 'Quotes' }).waitFor()
  expect(asked()).toEqual(['popular', '0', ''])
  expect(await page.locator('.filtered').count()).toBe(0)

  await posts.nth(8).scrollIntoViewIfNeeded()
  await categories.selectOption('Friendship')
  await expect.poll(() => posts.count()).toBe(2)
  expect(asked()).toEqual(['popular', '3', ''])
  // The two quotes fit the screen, so the heading must show without scrolling.
  await page.getByRole('heading', { name: 'Quotes' }).waitFor()
  await categories.selectOption('Categories')
  await expect.poll(asked).toEqual(['popular', '0', ''])
  await page.getByRole('button', { name: 'Search' }).first().tap()
  await page.getByRole('searchbox').fill('slowly')
  await page.keyboard.press('Enter')
  await expect.poll(() => posts.count()).toBe(6)
  await posts.last().hover()
  await page.mouse.wheel(0, 3000)
  await tab('New').tap()
  await expect.poll(asked).toEqual(['new', '0', 'slowly'])
})
