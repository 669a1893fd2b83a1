import type { Locator, Page } from 'playwright-core'
import { expect, it } from 'vitest'
import { chatsOf } from '../site/content/chats.ts'
import { allConversationsOf } from '../site/content/messages.ts'
import { makePost, postsOf } from '../site/content/posts.ts'
import type { Site } from '../site/site.ts'
import { openApp } from './app.ts'
import { leaveAndReturn } from './phone.ts'

const getPlace = (page: Page) =>
  page.locator('ion-content').evaluate(async (content: HTMLIonContentElement) => {
    return Math.round((await content.getScrollElement()).scrollTop)
  })

/** Returns the text of the row in the middle of the screen, and its position. */
const getReading = (page: Page) =>
  page.evaluate(() => {
    const row = document.elementFromPoint(195, 422)?.closest('li')
    return row && [row.textContent, Math.round(row.getBoundingClientRect().top)]
  })

it('returns to the same position in a list, with updated rows', async () => {
  const { page, site, go } = await openApp({
    at: '#/app/user_discover/people',
    prepare: ({ members }) => {
      for (let i = 0; i < 80; i++) members.push({ ...members[1]!, iUserId: 100 + i, sTitle: `Member ${i}` })
    },
  })
  const pages = () => site.asked('user/getDiscoverPeople').length
  const heading = page.getByRole('heading', { name: 'People you might like to follow' })
  const readOn = async () => {
    await page.mouse.wheel(0, 3000)
    return pages()
  }
  await heading.waitFor()
  await page.locator('ion-content').hover()
  await expect.poll(readOn).toBeGreaterThan(3)
  await page.mouse.wheel(0, -150)
  const places: number[] = []
  const countRecentPlaces = async () => places.push(await getPlace(page)) > 4 && new Set(places.slice(-4)).size
  // Waits until the list has stopped scrolling.
  await expect.poll(countRecentPlaces).toBe(1)
  const reading = await getReading(page)
  const before = pages()
  expect(await getPlace(page)).toBeGreaterThan(700)

  await go('#/app/privacy')
  await heading.waitFor({ state: 'detached' })
  await page.getByRole('button', { name: 'Back' }).click()
  await heading.waitFor()
  await expect.poll(() => getReading(page)).toEqual(reading)
  expect(pages()).toBe(before)

  // After a change on another screen, all loaded rows are loaded again.
  await go('#/app/user_discover/mentors')
  await page.getByRole('heading', { name: 'Aimwell Mentors' }).waitFor()
  await page
    .getByRole('button', { name: /^Follow/ })
    .first()
    .click()
  await expect.poll(() => site.asked('user/follow').length).toBe(1)
  // A row outside the visible part of the list is updated, too.
  await go('#/app/user/104')
  await page.getByRole('button', { name: 'Follow', exact: true }).tap()
  await expect.poll(() => site.asked('user/follow').length).toBe(2)
  await go('#/app/user_discover/mentors', () => page.getByRole('button', { name: 'Back' }).tap())
  await page.getByRole('button', { name: 'Back' }).click()
  await heading.waitFor()
  await expect.poll(() => getReading(page)).toEqual(reading)
  expect(pages()).toBeGreaterThan(before)
  const followed = page.getByRole('listitem').filter({ has: page.getByText('Member 4', { exact: true }) })
  await page.locator('ion-content').evaluate((content: HTMLIonContentElement) => content.scrollToTop())
  await expect.poll(() => followed.getByRole('button').getAttribute('aria-label')).toMatch(/^Unfollow/)

  // If the member opens the list anew, instead of going back to it, it starts at its top.
  await go('#/app/privacy')
  await heading.waitFor({ state: 'detached' })
  await go('#/app/user_discover/people')
  await heading.waitFor()
  await page.getByRole('listitem').first().waitFor()
  expect(await getPlace(page)).toBe(0)
})

it('still shows the search results after the member comes back', async () => {
  const { page, go } = await openApp({ at: '#/app/members' })
  await page.getByRole('button', { name: 'Search' }).first().click()
  await page.getByRole('searchbox').fill('Marco')
  await page.keyboard.press('Enter')
  const row = page.getByRole('listitem')
  await expect.poll(() => row.count()).toBe(1)
  const heading = page.getByRole('heading', { name: 'Members' })
  await go('#/app/privacy')
  await heading.waitFor({ state: 'detached' })
  await page.getByRole('button', { name: 'Back' }).click()
  await heading.waitFor()
  expect(await row.count()).toBe(1)
  await page.getByRole('button', { name: 'Search' }).first().click()
  const box = page.getByRole('searchbox')
  expect(await box.inputValue()).toBe('Marco')
  // The phone's back key closes the search panel, and not the screen.
  await page.evaluate(() => void document.dispatchEvent(new Event('backbutton')))
  await box.waitFor({ state: 'hidden' })
  expect(await heading.isVisible()).toBe(true)
})

it('begins another list with its first row, although the member had scrolled down', async () => {
  const { page } = await openApp({ at: '#/app/articles' })
  await page.getByRole('listitem').nth(6).scrollIntoViewIfNeeded()
  expect(await getPlace(page)).toBeGreaterThan(700)
  await page.getByRole('tab', { name: 'Popular' }).tap()
  await expect.poll(() => getPlace(page)).toBe(0)
})

it("doesn't focus a field again, which would open the keyboard, after the member comes back to it", async () => {
  const { page, go } = await openApp({ at: '#/app/friends' })
  const focused = page.locator('input:focus')
  await page.getByRole('button', { name: 'Search' }).tap()
  await focused.waitFor()
  const tools = await page.context().newCDPSession(page)
  await tools.send('Input.imeSetComposition', { text: 'Ko', selectionStart: 2, selectionEnd: 2 })
  await go('#/app/privacy')
  await go('#/app/friends', () => page.goBack())
  await page.getByRole('heading', { name: 'Friends' }).tap()
  expect(await focused.count()).toBe(0)
})

/** Delays the response to the next request of this kind. Returns a function that sends the response. */
function holdResponse(site: Site, api: string) {
  let answer = () => {}
  const isDue = new Promise<void>(done => (answer = done))
  site.next(api, { change: reply => isDue.then(() => reply) })
  return answer
}

it.each([
  ['#/app/newsfeed', 'Too late', 'Delete Feed', 'feed/delete'],
  ['#/app/blogs/my', 'Soup & patience', 'Delete Blog', 'blog/delete'],
])(
  'removes a deleted item from %s, even if the member comes back there before the response',
  async (at, name, entry, api) => {
    const prepare = (site: Site) => void postsOf(site).unshift(makePost(301, 1, { sContent: 'Too late' }))
    const { page, site, go } = await openApp({ at, prepare })
    const row = page.locator('li').filter({ hasText: name })
    await row.getByRole('button', { name: 'Actions' }).click()
    await page.getByRole('button', { name: entry }).click()
    const answer = holdResponse(site, api)
    await page.getByRole('button', { name: 'OK', exact: true }).click()
    await expect.poll(() => site.asked(api)).toHaveLength(1)
    await go('#/app/privacy')
    await go(at, () => page.getByRole('button', { name: 'Back' }).click())
    await row.waitFor()
    answer()
    await row.waitFor({ state: 'detached' })
  },
)

it.each([
  ['#/app/messages', 'Saturday by the lake', '#/app/message/', 'Delete', 'message/delete'],
  ['#/app/goal/journals', 'What would you do', '#/app/goal/journal/detail/', 'Delete Post', 'goal/journalDelete'],
])(
  'removes an item that was deleted on its own screen from the list, even if the member goes back first: %s',
  async (at, name, place, entry, api) => {
    const { page, site, go } = await openApp({ at })
    const row = page.getByRole('listitem').filter({ hasText: name })
    await go(new RegExp(place), () => row.getByText(name).first().tap())
    await page.getByRole('button', { name: 'Actions' }).tap()
    await page.getByRole('button', { name: entry, exact: true }).tap()
    const answer = holdResponse(site, api)
    await page.getByRole('button', { name: 'OK', exact: true }).tap()
    await expect.poll(() => site.asked(api)).toHaveLength(1)
    await go(at, () => page.getByRole('button', { name: 'Back' }).tap())
    await row.waitFor()
    answer()
    await row.waitFor({ state: 'detached' })
  },
)

it.each([
  ['#/app/message/62', 'Reply', 'Reply Message...', 'Send', 'message/reply'],
  ['#/app/transformation/952', 'Self Examination', 'Start writing', 'Save', 'goal/transformationEdit'],
])(
  'shows a new text as soon as it is saved, even if the member has left its form first: %s',
  async (at, link, label, save, api) => {
    const { page, site, go } = await openApp({ at })
    await go(/reply|edit/, () => page.getByText(link, { exact: true }).tap())
    await page
      .getByLabel(label)
      .or(page.getByRole('textbox', { name: label }))
      .fill('Better late')
    site.next(api, 'slow')
    await page.getByRole('button', { name: save, exact: true }).tap()
    await expect.poll(() => site.asked(api)).toHaveLength(1)
    await go(at, () => page.getByRole('button', { name: 'Cancel' }).tap())
    await page.getByText('Better late').waitFor()
  },
)

it('keeps the visible post in place when newer ones are added above it, even behind an alert', async () => {
  const { page, site, go } = await openApp({ at: '#/app/newsfeed' })
  const tap = (name: string) => page.getByRole('button', { name }).tap()
  await page.getByText('Happy birthday!').evaluate(text => text.scrollIntoView({ block: 'center' }))
  const reading = await getReading(page)
  await go('#/app/feed/add/default')
  // These posts are more than a page of the feed, and higher than the screen.
  postsOf(site).unshift(...[305, 304, 303, 302, 301].map(id => makePost(id, 2, { sContent: 'News '.repeat(150) })))
  await tap('Attach Video')
  const chooser = page.waitForEvent('filechooser')
  await tap('Upload From Device')
  await (await chooser).setFiles({ name: 'run.mp4', mimeType: 'video/mp4', buffer: Buffer.from('A film') })
  await page.getByLabel("What's on your mind...").fill('Hello')
  await go('#/app/newsfeed', () => tap('Post'))
  await page.locator('article').getByText('Hello', { exact: true }).waitFor({ state: 'attached' })
  await tap('OK')
  await expect.poll(() => getReading(page)).toEqual(reading)

  // These are too many to load down to the visible post. So they appear once the member is back at the top.
  await go('#/app/privacy')
  for (let id = 310; id < 350; id++) postsOf(site).unshift(makePost(id, 2, { sContent: `News ${id}` }))
  await go('#/app/newsfeed', () => tap('Back'))
  await expect.poll(() => site.asked('feed/fetch')).toContainEqual(expect.objectContaining({ iMaxId: '330' }))
  expect(await getReading(page)).toEqual(reading)
  await page.locator('ion-content').evaluate((content: HTMLIonContentElement) => content.scrollToTop())
  await page.getByText('News 349').waitFor()
})

it('keeps a comment in sight that the member is writing at the top of the feed when they come back from another app', async () => {
  const { page, site } = await openApp({ at: '#/app/newsfeed' })
  await page.getByRole('button', { name: 'Comments: 2' }).tap()
  const comment = page.getByLabel('Add a comment...')
  await comment.fill('Well done')
  const place = await comment.boundingBox()
  // These posts are more than a page of the feed, and higher than the screen.
  for (let id = 301; id < 307; id++) postsOf(site).unshift(makePost(id, 2, { sContent: `${id} news `.repeat(50) }))
  await leaveAndReturn(page)
  await page.getByText('306 news').waitFor({ state: 'attached' })
  await expect.poll(() => comment.boundingBox()).toEqual(place)
})

it('returns to the same position in a feed in which the member has written a post, also after another one in a group', async () => {
  const at = '#/app/goal/community/1'
  const { page, go } = await openApp({ at })
  const tap = (name: string) => page.getByRole('button', { name, exact: true }).tap()
  const posts = page.getByRole('article')
  await page.getByLabel('Share an article, photo, or update').fill('Hello')
  await tap('Send')
  await posts.getByText('Hello').waitFor()
  await posts.nth(3).scrollIntoViewIfNeeded()
  const reading = await getReading(page)
  await go('#/app/group_activity/42')
  await go(/feed\/add/, () => page.getByRole('link', { name: 'Write' }).tap())
  await page.getByLabel("What's on your mind...").fill('Hello, owls')
  await go('#/app/group_activity/42', () => tap('Post'))
  await go(at, () => page.goBack())
  // A feed scrolls up to a new post a moment after it has opened.
  await page.waitForTimeout(300)
  expect(await getReading(page)).toEqual(reading)
})

it('returns to the same position in the inbox, although the answered conversation has moved to the top, and others, too', async () => {
  const { page, site, go } = await openApp({ at: '#/app/messages' })
  const tap = (name: string) => page.getByRole('button', { name, exact: true }).tap()
  const subject = page.getByText('Sunday', { exact: true })
  await subject.evaluate(text => text.scrollIntoView({ block: 'center' }))
  const next = page.getByRole('listitem').filter({ has: subject }).locator('+ li')
  const reading = await next.textContent()
  const { y } = (await next.boundingBox())!
  await go(/message\/\d+$/, () => subject.tap())
  await go(/reply$/, () => tap('Reply'))
  await page.getByLabel('Reply Message...').fill('Yes')
  await go(/message\/\d+$/, () => tap('Send'))
  const conversations = allConversationsOf(site)
  conversations.splice(1, 0, ...conversations.splice(10, 8))
  await go('#/app/messages', () => page.getByRole('button', { name: 'Back' }).tap())
  await page.getByRole('listitem').first().getByText('Sunday').waitFor({ state: 'attached' })
  expect((await page.getByRole('listitem').filter({ hasText: reading! }).boundingBox())!.y).toBeCloseTo(y, -1)
})

it('returns to the same position in the inbox on an iPhone, although the conversation there and others above were deleted', async () => {
  const prepare = (site: Site) => allConversationsOf(site).forEach((talk, i) => (talk.title = `Talk ${i}.`))
  const { page, site, go } = await openApp({ at: '#/app/messages', prepare })
  // Safari doesn't scroll along when rows disappear.
  await page.addStyleTag({ content: 'ion-content::part(scroll) { overflow-anchor: none }' })
  const rows = page.getByRole('listitem')
  await rows.nth(9).evaluate(row => row.scrollIntoView())
  await rows.nth(15).waitFor()
  await rows.nth(8).evaluate(row => row.scrollIntoView({ block: 'center' }))
  const texts = await rows.allTextContents()
  const next = rows.filter({ hasText: texts[9]! })
  const { y } = (await next.boundingBox())!
  await go('#/app/privacy')
  const deletedRows = texts.slice(4, 9).join()
  const conversations = allConversationsOf(site)
  conversations.splice(0, Infinity, ...conversations.filter(({ title }) => !deletedRows.includes(title)))
  await go('#/app/messages', () => page.getByRole('button', { name: 'Back' }).tap())
  await rows.filter({ hasText: texts[8]! }).waitFor({ state: 'detached' })
  expect(Math.abs((await next.boundingBox())!.y - y)).toBeLessThan(150)
})

it('returns to the same position in the list of chats, although the partner in its middle is offline now and has moved down', async () => {
  const { page, site, go } = await openApp({ at: '#/app/vtchat' })
  const partner = page.getByRole('listitem').filter({ hasText: 'Pablo Ruiz' })
  await partner.evaluate(row => row.scrollIntoView({ block: 'center' }))
  const place = await getPlace(page)
  await go('#/app/privacy')
  chatsOf(site).statuses.set(13, 'offline')
  await go('#/app/vtchat', () => page.getByRole('button', { name: 'Back' }).tap())
  await partner.getByText('Offline').waitFor()
  expect(await getPlace(page)).toBe(place)
})

it('keeps the horizontal scroll position of tabs', async () => {
  const { page, go } = await openApp({ at: '#/app/user/6' })
  const tabs = page.locator('.screen .strip').filter({ has: page.getByRole('tablist') })
  const getLeft = () => tabs.evaluate(strip => strip.scrollLeft)
  await expect.poll(() => tabs.evaluate(strip => (strip.scrollLeft = 40)).then(getLeft)).toBe(40)
  await go('#/app/privacy')
  await go('#/app/user/6', () => page.getByRole('button', { name: 'Back' }).tap())
  await expect.poll(getLeft).toBe(40)
})

it('returns to exactly the same position among hundreds of pictures, again and again', async () => {
  const { page, go } = await openApp({ at: '#/app/photos' })
  const tiles = page.getByRole('listitem')
  const readOn = async () => {
    await tiles.last().scrollIntoViewIfNeeded()
    return tiles.count()
  }
  await expect.poll(readOn).toBeGreaterThan(200)
  await tiles.nth(180).scrollIntoViewIfNeeded()
  const getTop = () => tiles.nth(180).evaluate(tile => tile.getBoundingClientRect().top)
  const top = await getTop()
  for (let i = 0; i < 2; i++) {
    await go('#/app/privacy')
    await go('#/app/photos', () => page.getByRole('button', { name: 'Back' }).tap())
    expect(await getTop()).toBe(top)
  }
})

it('opens a window again at the same position after a link in it', async () => {
  const { page, go } = await openApp({ at: '#/app/newsfeed' })
  await page
    .getByRole('button', { name: /People who liked this/ })
    .first()
    .tap()
  const person = page.locator('ion-modal').getByRole('link').nth(5)
  await person.waitFor()
  // A low screen, so that the window has to scroll with any font.
  await page.setViewportSize({ width: 390, height: 300 })
  await person.scrollIntoViewIfNeeded()
  await page.waitForTimeout(500)
  const getTop = () => person.evaluate(link => link.getBoundingClientRect().top)
  const top = await getTop()
  await go(/user/, () => person.tap())
  await go('#/app/newsfeed', () => page.getByRole('button', { name: 'Back' }).tap())
  await expect.poll(getTop).toBe(top)
  await go(/user/, () => person.tap())
})

it('names the previous screen in the title bar, and the open item once its heading has scrolled away', async () => {
  const { page, go } = await openApp({ at: '#/app/videos' })
  // A low screen, so that the page has to scroll with any font.
  await page.setViewportSize({ width: 390, height: 480 })
  await go('#/app/video/701')
  const bar = page.locator('.screen > .ion-page > .bar')
  await bar.getByText('Videos').waitFor()
  await page.getByText('Well done!').first().waitFor()
  await page.locator('ion-content').evaluate((content: any) => content.scrollToBottom())
  await bar.getByText('Ten minutes of stretching').waitFor()
  expect(await bar.getByText('Videos').count()).toBe(0)
  await go('#/app/privacy')
  await go('#/app/video/701', () => page.getByRole('button', { name: 'Back to Ten minutes of stretching' }).tap())
  await page.getByRole('button', { name: 'Back to Videos' }).waitFor()
})

it('moves the keyboard focus to each new screen and window, and back again', async () => {
  let answer = () => {}
  const { page, site } = await openApp({
    at: '#/app/goals',
    prepare: site => site.next('feed/fetch', { change: reply => new Promise(done => (answer = () => done(reply))) }),
  })
  const press = (target: Locator) => target.press('Enter')
  const takesFocus = (target: Locator) =>
    expect.poll(() => target.evaluate(e => e === document.activeElement)).toBe(true)
  // The feed below the planner is loaded only when the last row is visible.
  await page.getByText('First 10 km').scrollIntoViewIfNeeded()
  await expect.poll(() => site.asked('feed/fetch').length).toBe(1)
  const todo = page.getByRole('button', { name: 'Buy running shoes' })
  await press(todo)
  await press(page.getByRole('button', { name: 'Edit' }))
  await page.getByRole('dialog', { name: 'Edit' }).waitFor()
  await takesFocus(page.locator('ion-modal').getByRole('textbox'))
  const tools = await page.context().newCDPSession(page)
  await tools.send('Animation.setPlaybackRate', { playbackRate: 0.1 })
  await press(page.getByRole('button', { name: 'Cancel' }))
  // The feed appears while the window is still closing.
  answer()
  await page.getByRole('button', { name: 'Like' }).first().waitFor()
  await tools.send('Animation.setPlaybackRate', { playbackRate: 1 })
  // The button that opened the window no longer exists, so the row gets the focus.
  await takesFocus(todo)

  await press(page.getByRole('button', { name: 'More' }))
  await press(page.getByRole('dialog').getByRole('button', { name: 'Settings' }))
  await takesFocus(page.getByRole('heading', { name: 'Settings' }))
  const link = page.getByRole('link', { name: 'Password' })
  await press(link)
  await takesFocus(page.getByRole('heading', { name: 'Password' }))
  await press(page.getByRole('button', { name: 'Back' }))
  await takesFocus(link)
})
