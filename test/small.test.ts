import type { Locator } from 'playwright-core'
import { expect, it } from 'vitest'
import { openApp } from './app.ts'

const HEIGHT = 640

it('fits a small phone with large text', async () => {
  const { page, go } = await openApp({ at: '#/app/goal/invite-partner/8' })
  await page.setViewportSize({ width: 360, height: HEIGHT })
  await page.evaluate(() => void (document.documentElement.style.fontSize = '140%'))
  const button = (name: string) => page.getByRole('button', { name, exact: true })
  const middle = async (place: Locator) => {
    const { x, y, width, height } = (await place.boundingBox())!
    return { x: x + width / 2, y: y + height / 2 }
  }

  // Scrolls to the search results, which appear below the button.
  await page.getByPlaceholder('Enter Member Name').fill('a')
  await button('Find').tap()
  const found = page.locator('a', { hasText: 'Ana Prado' })
  await expect.poll(async () => (await middle(found)).y).toBeLessThan(HEIGHT / 2)

  // Scrolls to the photo, which appears below the text.
  const picture = await page.screenshot({ type: 'jpeg' })
  await go('#/app/message/61/reply')
  const chooser = page.waitForEvent('filechooser')
  await button('Select From Gallery').tap()
  await (await chooser).setFiles({ name: 'boat.jpg', mimeType: 'image/jpeg', buffer: picture })
  await expect.poll(async () => (await middle(page.locator('.photo'))).y).toBeLessThan(HEIGHT - 60)

  // No line is cut in half where the phone enlarges only the letters, and no lengths in `em`, as Android does.
  const enlarged = await page.addStyleTag({ content: '* { text-size-adjust: 140% !important }' })
  await go('#/app/messages')
  const preview = page.getByText('I wanted to ask you about it')
  const getLineCount = (text: Element) => text.clientHeight / parseFloat(getComputedStyle(text).lineHeight)
  expect(await preview.evaluate(getLineCount)).toBeCloseTo(2, 1)
  await enlarged.evaluate(style => (style as Element).remove())

  // Each day of a habit stands below its weekday.
  await go('#/app/goal/habits')
  await page.getByText('Read before sleeping').tap()
  const saturday = page.locator('.days [style*="column: 7"]').first()
  await saturday.hover()
  expect((await middle(saturday)).x).toBeCloseTo((await middle(page.locator('.week span').last())).x, 0)

  // A to-do is in sight again after its reminder was set, although the panel for that is higher than the screen.
  await go('#/app/goals')
  const todo = page.getByText('Tea & cake for Léa')
  await todo.tap()
  await button('Reminder').tap()
  // "Done" stays in sight beside the last options, because nothing is saved without it.
  await button('Pick a time').evaluate(option => option.scrollIntoView({ block: 'end' }))
  await expect.poll(async () => (await middle(button('Done'))).y).toBeGreaterThan(56)
  await button('Done').tap()
  await button('Done').waitFor({ state: 'detached' })
  await expect.poll(async () => (await middle(todo)).y).toBeGreaterThan(56)

  // No word is cut off at the edge of the screen.
  await page.evaluate(() => void (document.documentElement.style.fontSize = '200%'))
  await button('Quick links').tap()
  const links = page.getByRole('navigation', { name: 'Quick links' })
  expect(await links.evaluate(({ scrollWidth, clientWidth }) => scrollWidth - clientWidth)).toBe(0)

  // Opening times are whole beside a long weekday, too.
  await page.setViewportSize({ width: 320, height: HEIGHT })
  await go('#/app/vtbusinesspages/business/71')
  const times = page.locator('dt', { hasText: 'Wednesday' }).locator('+ dd')
  expect(await times.evaluate(getLineCount)).toBeLessThan(3)
})

it('has room for long words, such as German ones, on a small phone with large text', async () => {
  const longWord = 'Benachrichtigungseinstellungen'
  const reply = {
    Cancel: 'Abbrechen',
    Save: 'Speichern',
    'Add New Business': 'Unternehmen hinzufügen',
    'Invite Success Partners': 'Unterstützungspartnerschaften',
    'Keep the Streak Alive!': 'Gewohnheitsaufrechterhaltung',
    Post: 'Veröffentlichen',
    Find: 'Herausfinden',
    'Which of these do you want to receive email alerts about?': longWord,
    'Do not display me in searches, browsing members, or the Online Members list': longWord,
    'Greenwich Mean Time (Lisbon, London)': longWord,
  }
  const { page, go } = await openApp({
    at: '#/app/goals',
    lang: 'de',
    prepare: site => site.next('core/phrases', { reply }),
  })
  await page.setViewportSize({ width: 360, height: HEIGHT })
  await page.evaluate(() => void (document.documentElement.style.fontSize = '140%'))

  await go('#/app/vtbusinesspages/add/personal/1')
  const title = page.getByRole('heading', { name: 'Unternehmen hinzufügen' })
  await title.waitFor()
  // The buttons beside the title leave no room for it, so it moves below them.
  await expect.poll(() => title.evaluate(({ scrollHeight, clientHeight }) => scrollHeight - clientHeight)).toBe(0)
  await page.evaluate(() => void (document.documentElement.style.fontSize = '200%'))
  const cancel = (await page.getByRole('button', { name: 'Abbrechen' }).boundingBox())!
  const save = (await page.getByRole('button', { name: 'Speichern' }).boundingBox())!
  expect(cancel.x + cancel.width).toBeLessThan(save.x)
  await page.evaluate(() => void (document.documentElement.style.fontSize = '140%'))

  await go('#/app/goal/invite-partner/8')
  const heading = page.getByRole('heading', { name: /partnerschaften/ })
  // Not at once, because a new screen slides in from the right.
  await expect.poll(() => heading.evaluate(element => element.getBoundingClientRect().right)).toBeLessThan(360)
  // The button beside a text box leaves room for some words.
  const getWidth = async (label: string) => (await page.getByLabel(label).boundingBox())!.width
  expect(await getWidth('Enter Member Name')).toBeGreaterThan(120)

  await go('#/app/goal/habits')
  await page.getByRole('button', { name: 'Help' }).tap()
  const { x, width } = (await page.getByRole('heading', { name: 'Gewohnheitsaufrechterhaltung' }).boundingBox())!
  expect(x + width).toBeLessThan(360)
  await page.getByRole('button', { name: 'Got it!' }).tap()
  await go('#/app/blog/901')
  expect(await getWidth('Add a comment...')).toBeGreaterThan(120)

  // The text above a form, the label of a switch, and an option.
  for (const form of ['notification-email', 'privacy-browse', 'general-timezone']) {
    await go(`#/app/settings/${form}`)
    const getTextEnd = (element: Element) => {
      const range = document.createRange()
      range.selectNodeContents(element)
      return range.getBoundingClientRect().right
    }
    await expect.poll(() => page.getByText(longWord).evaluate(getTextEnd), { message: form }).toBeLessThan(345)
  }

  // A title that isn't cut stays beside the buttons, even if letters reach beyond their line, as in some phones' fonts.
  await page.addStyleTag({ content: 'h1 { line-height: 1 !important }' })
  await go('#/app/friends')
  await page.getByText('Marco Bellini').waitFor()
  expect((await page.getByRole('heading', { name: 'Friends' }).boundingBox())!.y).toBeLessThan(30)
})

it('keeps the written text in sight above the keyboard of a small phone', async () => {
  const { page, site, go } = await openApp({ at: '#/app/message/61/reply' })
  await page.getByPlaceholder('Reply Message...').tap()
  await page.setViewportSize({ width: 320, height: 284 })
  const getTop = async (place: Locator) => (await place.boundingBox())!.y
  await expect.poll(() => getTop(page.getByPlaceholder('Reply Message...'))).toBeGreaterThan(56)

  // The title bar and the other bars leave room for it if the phone is held sideways.
  const expectInSightSideways = async (place: Locator) => {
    await page.setViewportSize({ width: 640, height: 360 })
    await place.tap()
    await page.setViewportSize({ width: 640, height: 160 })
    const isFirstLineUncovered = (box: Element) => {
      const { left, top } = box.getBoundingClientRect()
      return document.elementFromPoint(left + 20, top + 15) === box
    }
    await expect.poll(() => place.evaluate(isFirstLineUncovered)).toBe(true)
  }
  await expectInSightSideways(page.getByPlaceholder('Reply Message...'))
  await go('#/app/user-from-nav/1')
  await expectInSightSideways(page.getByRole('textbox', { name: 'Share an article' }))
  await page.getByRole('button', { name: 'Attach Link' }).tap()
  await expectInSightSideways(page.locator('ion-alert input'))
  await page.getByRole('button', { name: 'Cancel' }).tap()
  await page.setViewportSize({ width: 320, height: 284 })

  const emoticons = Array.from({ length: 60 }, (_, i) => ({ title: `Face ${i}`, text: `:${i}:`, image: `/${i}.svg` }))
  site.next('feed/form_add', { reply: { isAdvFeed: true, emoticons } })
  await go('#/app/feed/add/default')
  const text = page.getByRole('textbox')
  await text.pressSequentially('@An')
  await page.getByRole('list', { name: 'Mention' }).waitFor()
  await expect.poll(() => getTop(text)).toBeGreaterThan(56)

  // The button that closes the emoticons stays in sight if the phone is turned.
  const toggleEmoticons = () => page.getByRole('button', { name: 'Emoticons' }).tap()
  await toggleEmoticons()
  await page.setViewportSize({ width: 568, height: 190 })
  await toggleEmoticons()

  // The last of many answers, and a paragraph of a long text, in fields that are higher than the screen.
  const expectInSight = async (place: Locator) => {
    await page.setViewportSize({ width: 320, height: 568 })
    await place.tap()
    await page.setViewportSize({ width: 320, height: 284 })
    await expect.poll(() => getTop(place)).toBeLessThan(260)
  }
  await go('#/app/polls/add')
  for (let i = 3; i <= 5; i++) await page.getByRole('button', { name: 'Add answer' }).tap()
  await expectInSight(page.getByLabel('Answer 5', { exact: true }))
  const description = Array.from({ length: 9 }, (_, i) => `<p>Paragraph ${i}</p>`).join('') + '<p><br></p>'
  site.next('goal/journalItemEdit', { change: entry => ({ ...(entry as object), description }) })
  await go('#/app/goal/journal/edit/502')
  await expectInSight(page.getByText('Paragraph 8'))
  await expectInSight(page.locator('.rich-box p').last())
})

it('shows all of a long name or title on a small phone', async () => {
  const { page, site, go } = await openApp({
    at: '#/app/user/2',
    prepare({ members: [, ana] }) {
      ana!.sTitle = ana!.profile.first_name = 'A'.repeat(60)
    },
  })
  await page.setViewportSize({ width: 360, height: HEIGHT })
  const getRightEdge = async (place: Locator) => {
    const { x, width } = (await place.boundingBox())!
    return x + width
  }
  await page.getByRole('button', { name: 'About AAA' }).tap()
  const close = page.locator('ion-modal').getByRole('button', { name: 'Close' })
  await expect.poll(() => getRightEdge(close)).toBeLessThan(360)
  await close.tap()

  await go('#/app/newsfeed')
  await page.getByRole('article').first().getByRole('button', { name: 'Actions' }).tap()
  expect(await getRightEdge(page.getByText('Hide all from AAA'))).toBeLessThan(360)
  await page.getByRole('button', { name: 'Cancel' }).tap()

  // The back button leaves room for the logo.
  await go('#/app/user/2')
  await page.getByRole('heading', { name: 'AAA' }).waitFor()
  await go('#/app/feedback')
  expect(await getRightEdge(page.getByRole('heading', { name: 'Send Feedback' }))).toBeLessThan(360)

  // The number of albums stands in one line beside the heading.
  const change = (artist: object) => ({ ...artist, sTitle: 'Marit & the Northern Harbour Tide', iTotalAlbum: 24 })
  site.next('vtmusic/artistdetail', { change: reply => change(reply as object) })
  await go('#/app/vtmusic_artist/32/albums')
  const count = page.getByRole('heading', { name: 'Albums of' }).getByText('24')
  expect((await count.boundingBox())!.height).toBeLessThan(40)
})
