import { expect, it } from 'vitest'
import { openApp } from './app.ts'

const LONG = 'Everything that happened on the long way to the top of the hill, and down again'

it('empties the form for the next post while one is being sent, and restores that one if the site refuses it', async () => {
  const { page, site, go } = await openApp({ at: '#/app/newsfeed' })
  const text = page.getByLabel("What's on your mind...")
  const press = (name: string) => page.getByRole('button', { name, exact: true }).tap()
  const write = () => go('#/app/feed/add/default', () => page.getByRole('link', { name: 'Write' }).click())
  let refuse = () => {}
  const refusal = new Promise(done => (refuse = () => done({ error_code: 1 })))
  site.next('feed/post', { change: () => refusal })

  await write()
  await text.fill(LONG)
  await press('Post')
  await expect.poll(() => site.asked('feed/post')).toHaveLength(1)
  await go('#/app/newsfeed', () => press('Cancel'))
  await write()
  expect(await text.inputValue()).toBe('')
  await text.fill('The next one')
  await go('#/app/newsfeed', () => press('Post'))
  expect(site.asked('feed/post')[1]).toMatchObject({ sContent: 'The next one' })
  await write()
  refuse()
  await page.getByText('Not done').waitFor()
  await press('OK')
  await expect.poll(() => text.inputValue()).toBe(LONG)

  // The text is also restored after the same member has signed out and in again.
  await go('#/app/settings')
  await press('Sign Out')
  await go('#/app/signup', () => press('OK'))
  await go('#/app/signin')
  await page.getByLabel('Email').fill('joana@example.com')
  await page.getByLabel('Password').fill('aimwell')
  await go('#/app/goals', () => press('Sign in'))
  await go('#/app/feed/add/default')
  await expect.poll(() => text.inputValue()).toBe(LONG)
})

it('shows an unfinished comment on every screen with that post, and accepts the next one while one is being sent', async () => {
  const { page, site, go } = await openApp({ at: '#/app/newsfeed' })
  const post = page.getByRole('article').filter({ hasText: 'Ten kilometres' })
  const comments = post.getByRole('button', { name: /Comments/ })
  const box = page.getByRole('textbox')
  await comments.tap()
  await box.fill(LONG)
  await comments.tap()
  await box.waitFor({ state: 'detached' })
  await go('#/app/activity_action/299')
  await expect.poll(() => box.inputValue()).toBe(LONG)

  site.next('comment/add', 'slow')
  await page.getByRole('button', { name: 'Post' }).tap()
  await box.fill('And another')
  await page.getByRole('button', { name: 'Post' }).tap()
  await page.getByRole('article').getByText('And another').waitFor()
  expect(site.asked('comment/add').map(({ sText }) => sText)).toEqual([LONG, 'And another'])
})

it('asks before discarding a text, even if its box was loaded after the member had left the screen', async () => {
  const { page, site, go } = await openApp({ at: '#/app/friends' })
  site.next('user/detail', 'slow')
  const answer = page.waitForResponse(/user%2Fdetail|user\/detail/)
  await go('#/app/user/1')
  await go('#/app/members')
  await answer
  const back = page.getByRole('button', { name: 'Back' })
  await go('#/app/user/1', () => back.tap())
  await page.getByLabel('Share an article, photo, or update').fill(LONG)
  await back.tap()
  await page.getByText('Leave without saving?').waitFor()
})

it('empties the box on an earlier visit of a screen after its text was sent on a later visit', async () => {
  const { page, go } = await openApp({ at: '#/app/goal/community/1' })
  const text = page.getByLabel('Share an article, photo, or update')
  await text.fill(LONG)
  await go('#/app/friends')
  await go('#/app/goal/community/1')
  await expect.poll(() => text.inputValue()).toBe(LONG)
  await page.getByRole('button', { name: 'Send' }).tap()
  await page.getByRole('article').getByText(LONG).waitFor()
  await go('#/app/friends', () => page.goBack())
  await go('#/app/goal/community/1', () => page.goBack())
  await expect.poll(() => text.inputValue()).toBe('')
})

it('asks before discarding a picked photo, also when the member signs out', async () => {
  const { page, go, path } = await openApp({ at: '#/app/newsfeed' })
  const press = (name: string) => page.getByRole('button', { name, exact: true }).last().tap()
  const picture = await page.screenshot({ type: 'jpeg' })
  await go('#/app/feed/add/default')
  const chooser = page.waitForEvent('filechooser')
  await press('Select From Gallery')
  await (await chooser).setFiles({ name: 'run.jpg', mimeType: 'image/jpeg', buffer: picture })
  await page.locator('.preview img').waitFor()
  await go('#/app/friends')
  await go('#/app/polls/add')
  await go('#/app/feed/add/default')
  await page.locator('.preview img').waitFor()
  const question = page.getByText('Leave without saving?')
  // The browser's back button must not lead to the other form, from which the member had come.
  for (const leave of [() => page.goBack(), () => press('Cancel')]) {
    await leave()
    await question.waitFor()
    await press('Cancel')
    await question.waitFor({ state: 'detached' })
    await expect.poll(path).toBe('#/app/feed/add/default')
  }
  await go('#/app/settings')
  await press('Sign Out')
  await press('OK')
  await page.getByText('photos and videos that you have picked').waitFor()
  await go('#/app/signup', () => press('OK'))
})

it('restores a text from a window that a notification has closed', async () => {
  const { page, site, go } = await openApp({ at: '#/app/goal/habits' })
  const text = page.locator('ion-modal').getByRole('textbox')
  const press = (name: string) => page.getByRole('button', { name, exact: true }).tap()
  const edit = async () => {
    await press('Actions')
    await press('Edit')
  }
  await page.getByText('Ten minutes of stretching').tap()
  await edit()
  await text.fill(LONG)
  // The notification opens the screen that is already open.
  await page.evaluate(() => window.router.push(location.hash.slice(1)))
  await text.waitFor({ state: 'detached' })
  await edit()
  await expect.poll(() => text.inputValue()).toBe(LONG)

  // The window stays closed if its text was saved while another screen was open.
  site.next('goal/habitEditSave', 'slow')
  const saved = page.waitForResponse(/habitEditSave/)
  await press('Save')
  await go('#/app/friends')
  await saved
  await go('#/app/goal/habits', () => page.goBack())
  await page.getByText(LONG).waitFor()
  // If the window opened again, it would do so within this time.
  await page.waitForTimeout(500)
  expect(await page.locator('ion-modal').count()).toBe(0)
})

it('offers to sign in again after the session has ended, and then restores the unsaved text', async () => {
  const { page, site, go } = await openApp({ at: '#/app/blog/902/edit' })
  const title = page.getByRole('textbox', { name: 'Title' })
  const press = (name: string) => page.getByRole('button', { name, exact: true }).last().tap()
  await title.fill(LONG)
  site.sessions.clear()
  await press('Save')
  await page.getByText('Sign in again?').waitFor()
  await go('#/app/signin', () => press('OK'))
  await page.getByLabel('Email').fill('joana@example.com')
  await page.getByLabel('Password').fill('aimwell')
  await go('#/app/goals', () => press('Sign in'))
  await go('#/app/blog/902/edit')
  await expect.poll(() => title.inputValue()).toBe(LONG)
})

it('restores the texts of two tabs of a browser, except for what was sent in one of them', async () => {
  const { page } = await openApp({ at: '#/app/activity_action/299' })
  const getStored = () => page.evaluate(() => localStorage.getItem('entered'))
  await page.getByRole('textbox').fill(LONG)
  await expect.poll(getStored).toContain(LONG)
  const other = await page.context().newPage()
  await other.goto(page.url().replace('299', '298'))
  await other.getByRole('textbox').fill('The next one')
  await expect.poll(getStored).toContain('The next one')
  await page.getByRole('button', { name: 'Post' }).tap()
  await expect.poll(getStored).not.toContain(LONG)
  await other.reload()
  await expect.poll(() => other.getByRole('textbox').inputValue()).toBe('The next one')
  await expect.poll(getStored).not.toContain(LONG)
})
