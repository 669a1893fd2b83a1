import type { Locator, Page } from 'playwright-core'
import { expect, it } from 'vitest'
import { openApp } from './app.ts'

const changes = ['blog/delete', 'blog/create', 'like/like', 'blog/add_subscription']

/** Taps the same place several times in a row. */
async function tapQuickly(page: Page, control: Locator, taps: number) {
  const tools = await page.context().newCDPSession(page)
  await tools.send('Animation.enable')
  await control.tap({ trial: true })
  const { x, y, width, height } = (await control.boundingBox())!
  // Slows animations down, so that the further taps are in time even on a busy machine.
  await tools.send('Animation.setPlaybackRate', { playbackRate: 0.2 })
  for (let i = 0; i < taps; i++) {
    await page.touchscreen.tap(x + width / 2, y + height / 2)
    await page.waitForTimeout(150)
  }
  await tools.send('Animation.setPlaybackRate', { playbackRate: 1 })
  await tools.detach()
  await page.waitForTimeout(700)
}

/**
 * Taps one control of each common kind: links, menus, alerts, forms and so on. Returns the address, the open dialogs and the
 * sent changes after each step.
 */
async function walk(taps: number) {
  const { page, site, path } = await openApp({
    at: '#/app/blogs/my',
    prepare: site => site.next('blog/my', 'lose'),
  })
  const seen: object[] = []
  async function press(name: string | RegExp, control: Locator = page.getByRole('button', { name }).first()) {
    await tapQuickly(page, control, taps)
    const open = await page.getByRole('dialog').or(page.getByRole('alertdialog')).count()
    seen.push({ name, path: path(), open, sent: site.calls.map(({ api }) => api).filter(api => changes.includes(api)) })
  }
  const follow = (name: string) => press(name, page.getByRole('link', { name }).first())

  await press('Try again')
  await press('Actions')
  await press('Delete Blog')
  await press('OK')
  await follow('Add')
  await page.getByLabel('Title').fill('Bread & time')
  await page.getByLabel('Write Content').fill('Wait.')
  await press('Save')
  await press('Menu')
  await press('Blogs')
  await follow('What a year')
  await press('Like')
  await press('Actions')
  await press('Subscribe')
  await press('Back')
  return seen
}

it('carries out an action only once if its button is tapped twice', async () => {
  const [once, twice] = await Promise.all([walk(1), walk(2)])
  expect(once.at(-1)).toEqual({ name: 'Back', path: '#/app/blogs', open: 0, sent: changes })
  expect(twice).toEqual(once)
})

it('removes only one answer of a poll with two quick taps', async () => {
  const { page } = await openApp({ at: '#/app/polls/add' })
  for (let i = 0; i < 3; i++) await page.getByRole('button', { name: 'Add answer' }).tap()
  const crosses = page.getByRole('button', { name: /^Remove answer/ })
  await tapQuickly(page, crosses.first(), 2)
  expect(await crosses.count()).toBe(3)
})

it('accepts a tap on "Send" at the moment when the previous chat message is being sent', async () => {
  const { page, site } = await openApp({
    at: '#/app/chat/2',
    prepare: site => void (site.settings.chat_module = 'chat'),
  })
  const box = page.getByRole('textbox', { name: 'Your Message' })
  const send = page.getByRole('button', { name: 'Send', exact: true })
  let answer = () => {}
  const isAnswered = new Promise<void>(done => (answer = done))
  site.next('chat/sendmessage', { change: reply => isAnswered.then(() => reply) })
  for (const text of ['One', 'Two']) {
    await box.fill(text)
    await send.tap()
  }
  await box.fill('Three')
  const { x, y, width, height } = (await send.boundingBox())!
  const leaving = page.waitForRequest(request => request.url().includes('sendmessage'))
  answer()
  await leaving
  await page.touchscreen.tap(x + width / 2, y + height / 2)
  await expect.poll(() => site.asked('chat/sendmessage')).toHaveLength(3)
})

it('completes an action after its screen has closed, but cancels one whose question was still open', async () => {
  const { page, site, go } = await openApp({ at: '#/app/vtbusinesspages' })
  const press = (name: string) => page.getByRole('button', { name, exact: true }).tap()
  const address = '#/app/vtbusinesspages/business/72'
  await go(address)
  await press('Actions')
  await press('Follow Business')
  await go('#/app/vtbusinesspages', () => page.goBack())
  await expect.poll(() => site.asked('vtbusinesspages/follow')).toHaveLength(1)

  await go(address)
  await press('Actions')
  await press('Check-in Here')
  await page.getByRole('alertdialog').waitFor()
  await go('#/app/vtbusinesspages')
  await page.getByRole('alertdialog').waitFor({ state: 'detached' })
  expect(site.asked('vtbusinesspages/checkin')).toEqual([])
})

it('closes the window of a form that was saved while the member was on another screen', async () => {
  const { page, site, go } = await openApp({ at: '#/app/poll/801' })
  const press = (name: string) => page.getByRole('button', { name, exact: true }).tap()
  await press('Actions')
  await press('Share')
  await press('Share on your wall')
  const form = page.locator('ion-modal')
  await form.getByRole('textbox').fill('Look at this')
  site.next('feed/share', 'slow')
  const taken = page.waitForResponse(/feed\/share/)
  await form.getByRole('button', { name: 'Share' }).tap()
  await go('#/app/friends')
  await taken
  await go('#/app/poll/801', () => page.goBack())
  // If the window opened again, it would do so within this time.
  await page.waitForTimeout(500)
  expect(await form.count()).toBe(0)
})

it('signs out only after all pending actions have ended, and the member has read which one has failed', async () => {
  const { page, site, go } = await openApp({ at: '#/app/blog/901' })
  site.next('like/unlike', 'refuse')
  const handle = site.handle.bind(site)
  let answer = () => {}
  site.handle = async request => {
    if (request.api === 'like/like') await new Promise<void>(done => (answer = done))
    return handle(request)
  }
  const like = page.getByRole('button', { name: /^Like/ }).first()
  await like.tap()
  await like.and(page.locator('[aria-pressed=true]')).tap()
  await go('#/app/settings')
  await page.getByRole('button', { name: 'Sign Out' }).tap()
  await page.getByRole('button', { name: 'OK' }).tap()
  await page.getByRole('alertdialog').waitFor({ state: 'detached' })
  await page.getByText('Signing out…').waitFor()
  answer()
  await page.getByText('Not done: The site refused this.').waitFor()
  await go('#/app/signup', () => page.getByRole('button', { name: 'OK' }).tap())
  const isOfInterest = ({ api }: { api: string }) => /^like|logout/.test(api)
  expect(site.calls.filter(isOfInterest).map(({ api }) => api)).toEqual(['like/like', 'like/unlike', 'user/logout'])
})

it('accepts a tap on a row from the moment when it is drawn', async () => {
  const { page, go } = await openApp({ at: '#/app/privacy' })
  const missed = await page.evaluateHandle(() => {
    const missed: Element[] = []
    const look = () => {
      for (const row of document.querySelectorAll('.screen li[style]')) {
        const { x, y, width, height } = row.getBoundingClientRect()
        if (document.elementFromPoint(x + width / 2, y + height / 2) === row) missed.push(row)
      }
    }
    // Runs before other pending tasks, as a tap would.
    const changed = () => void (window as any).scheduler.postTask(look, { priority: 'user-blocking' })
    new MutationObserver(changed).observe(document.body, { subtree: true, attributeFilter: ['style'] })
    return missed
  })
  // Checks several lists, because the browser doesn't always run a task between rendering a row and painting it.
  for (const list of ['photos', 'friends', 'groups', 'blogs', 'events', 'polls']) {
    await go(`#/app/${list}`)
    await page.locator('.screen li[style]').first().waitFor()
  }
  expect(await missed.evaluate(rows => rows.length)).toBe(0)
})

it('adds pull-to-refresh without a new child of `ion-content`, after which iPhones would render all rows again', async () => {
  const { page } = await openApp({ at: '#/app/friends' })
  await page.getByRole('listitem').first().waitFor()
  const content = page.locator('.screen ion-content')
  const countChildren = () => content.evaluate(({ childElementCount }) => childElementCount)
  const before = await countChildren()
  await content.locator('ion-refresher').waitFor({ state: 'attached' })
  expect(await countChildren()).toBe(before)
})
