import { expect, it } from 'vitest'
import { chatsOf } from '../site/content/chats.ts'
import { openApp } from './app.ts'

it('guides screen readers: only the topmost window is readable, and the focus moves on after each action', async () => {
  const { page, site, go } = await openApp({ at: '#/app/goals' })
  const tools = await page.context().newCDPSession(page)
  const read = async () => {
    const { nodes } = await tools.send('Accessibility.getFullAXTree')
    return nodes.filter(({ ignored }) => !ignored).map(({ name }) => name?.value)
  }
  /** Clicks like a screen reader: without touch events, and without focusing the element, as on an iPhone. */
  const press = (role: 'button' | 'link' | 'switch', name: string | RegExp) =>
    page
      .getByRole(role, { name })
      .first()
      .evaluate((element: HTMLElement) => {
        element.dispatchEvent(new MouseEvent('mousedown', { bubbles: true, cancelable: true }))
        element.click()
      })
  const focused = (text: string) => page.locator(':focus', { hasText: text }).waitFor()

  await press('button', /Tea & cake/)
  await press('button', 'Complete')
  await focused('Draw the beds')

  await press('button', 'More')
  await press('button', 'Messages')
  await page.getByRole('dialog', { name: 'Messages' }).waitFor()
  await expect.poll(read).not.toContain('Settings')
  await go(/message\/\d/, () => press('link', /Your scarf/))
  await focused('Your scarf')
  // The answered conversation moves to the top of the inbox.
  await go('#/app/messages')
  await go(/message\/\d+$/, () => press('link', /The tap by the gym/))
  await go(/reply$/, () => press('button', 'Reply'))
  await page.getByLabel('Reply Message...').fill('Yes')
  await go(/message\/\d+$/, () => press('button', 'Send'))
  await go('#/app/messages', () => press('button', 'Back'))
  await page.getByRole('listitem').first().getByText('The tap by the gym').waitFor()
  await focused('The tap by the gym')

  await go('#/app/goal/journals')
  await go(/journal\/detail/, () => press('link', /Three good things/))
  await go('#/app/goal/journals', () => press('button', 'Back'))
  await focused('Three good things')
  await go(/journal\/detail/, () => press('link', /Three good things/))
  await press('button', 'Actions')
  await press('button', 'Delete Post')
  await go('#/app/goal/journals', () => press('button', 'OK'))
  await focused('Ten kilometres')

  await go('#/app/user/2')
  await focused('Ana Prado')
  await page.keyboard.press('Tab')
  await focused('Unfollow')
  await go('#/app/user/6')
  await focused('Aimwell Mentor')
  await press('button', 'ADOPT THIS HABIT')
  await focused('View All')
  // The response is lost after half a second.
  site.next('event/detail', { change: () => new Promise(done => setTimeout(done, 500)) })
  await go('#/app/event/501')
  await focused('Can not load data')

  await go('#/app/feed/add/default')
  await page.locator('textarea:focus').waitFor()
  await page.keyboard.type('Hello @An')
  // On Android, a tapped element gets the focus.
  await page.getByRole('button', { name: 'Ana Prado' }).focus()
  await press('button', 'Ana Prado')
  await page.locator('textarea:focus').waitFor()

  let refuse = () => {}
  site.next('like/like', {
    change: () => new Promise(done => (refuse = () => done({ error_code: 1, error_message: 'The post is gone.' }))),
  })
  await go('#/app/blog/901')
  await press('button', 'Like')
  await press('button', 'Actions')
  await page.locator('ion-action-sheet:focus').waitFor()
  refuse()
  await page.getByRole('alertdialog').waitFor()
  await expect.poll(read).not.toContain('Cancel')
  await press('button', 'OK')
  await page.locator('ion-action-sheet:focus').waitFor()
  await press('button', /Report/)
  await press('button', 'Cancel')
  await page.locator('.screen :focus[aria-label="Actions"]').waitFor()

  // The button "Delete" disappears as soon as it's pressed.
  await go('#/app/discussion/user/901/goal_team')
  await press('button', 'More')
  await press('button', 'Delete')
  await press('button', 'Cancel')
  await page.locator('.screen :focus[aria-label="More"]').waitFor()

  await go('#/app/goal/habits')
  await press('button', /Read before/)
  // On an iPhone, a tapped button doesn't get the focus.
  await page.locator(':focus').evaluate((element: HTMLElement) => element.blur())
  await page.getByRole('button', { name: /^1\b/ }).evaluate((element: HTMLElement) => element.click())
  await page.locator(':focus:not(:focus-visible)', { hasText: 'Did' }).waitFor()

  // iPhones send no "focusout" event for an element that is removed.
  await page.evaluate(() => addEventListener('focusout', event => event.stopImmediatePropagation(), true))
  await go('#/app/goals')
  await press('button', /Draw the beds/)
  await press('button', 'Complete')
  await focused('To-do')

  // The switch is in a row that is a link to the member's profile.
  await go('#/app/goal/7')
  await press('button', 'Choose who sees this goal')
  await press('switch', 'Share this goal with Ana')
  await page.getByRole('switch', { name: 'Share this goal with Ana' }).and(page.locator(':focus')).waitFor()

  // The next genre takes the place of the first one.
  await go('#/app/vtmusic_song/2/edit')
  await press('button', 'Remove R&B')
  await page.getByRole('button', { name: 'Remove Rock & roll' }).and(page.locator(':focus')).waitFor()

  await go('#/app/photos')
  await press('button', 'Just before the rain')
  await page.getByRole('dialog', { name: 'Photo' }).waitFor()
  const photos = page.locator('.swiper-slide')
  await expect.poll(() => photos.count()).toBeGreaterThan(1)
  expect(await photos.getByRole('img').count()).toBe(1)
})

it('tells screen readers what others see: new messages, failures, and whether a list is still loading', async () => {
  const { page, site, go } = await openApp({
    at: '#/app/chat/2',
    prepare: site => (site.settings.chat_module = 'chat'),
  })
  const isSpoken = (text: string) =>
    page.locator('[role=status], [role=log], [role=alert]', { hasText: text }).waitFor()
  const box = page.getByRole('textbox', { name: 'Your Message' })
  await page.getByText('Give me ten minutes!').waitFor()
  const news = ['Not at the lake!', 'At seven, as always']
  for (const text of news) chatsOf(site).write({ from: 2, to: 1, text })
  for (const text of news) await isSpoken(text)
  site.next('chat/sendmessage', 'refuse')
  await box.fill('Can you come?')
  await page.getByRole('button', { name: 'Send' }).tap()
  await isSpoken('Message was not delivered')

  await go('#/app/goal/self/7')
  await page.getByRole('button', { name: 'Skip this Step' }).tap()
  await isSpoken('2 of 3')

  site.next('video/fetch', { change: () => new Promise(done => setTimeout(done, 1000)) })
  await go('#/app/videos')
  await page.getByRole('progressbar', { name: 'Loading...' }).waitFor()
  await isSpoken('Can not load data from server')
})

it('restores the cursor in a text after a question was answered', async () => {
  const { page, go } = await openApp({ at: '#/app/blogs' })
  await go('#/app/blog/902/edit')
  await page.getByRole('textbox', { name: 'Write Content' }).press('ControlOrMeta+End')
  await page.keyboard.type('Sun')
  await page.evaluate(() => void document.dispatchEvent(new Event('backbutton')))
  const cancel = page.getByRole('alertdialog').getByRole('button', { name: 'Cancel' })
  await cancel.waitFor()
  // iPhones lose the position of the cursor.
  await page.evaluate(() => getSelection()!.removeAllRanges())
  await cancel.tap()
  await page.locator('.rich-box:focus').waitFor()
  await page.keyboard.type('day')
  await page.getByText('Sunday').waitFor()
})
