import type { Locator } from 'playwright-core'
import { expect, it } from 'vitest'
import { blogsOf } from '../site/content/blogs.ts'
import { openApp } from './app.ts'

it('publishes a draft from its row, and writes, changes and deletes an entry', async () => {
  const { page, site, go, path } = await openApp({ at: '#/app/blogs/my' })
  const row = (title: string) => page.getByRole('listitem').filter({ hasText: title })
  const choose = async (title: string, name: string) => {
    await row(title).getByRole('button', { name: 'Actions' }).tap()
    await page.getByRole('button', { name, exact: true }).tap()
  }
  const save = page.getByRole('button', { name: 'Save' })
  const marks = row('A room of one’s own').locator('.mark')
  await marks.first().waitFor()
  expect(await marks.allTextContents()).toEqual(['Draft', 'Approving'])
  await choose('A room of one’s own', 'Publish')
  await expect.poll(() => marks.allTextContents()).toEqual(['Approving'])
  expect(site.asked('blog/publish')).toEqual([{ iEntryId: 904 }])

  await go('#/app/blogs/add', () => page.getByRole('link', { name: 'Add' }).tap())
  await page.getByLabel('Title').fill('Bread & time')
  await page.getByLabel('Status').selectOption('Saved As Draft')
  await page.getByLabel('Write Content').fill('Wait.')
  await go('#/app/blogs/my', () => save.tap())
  await row('Bread & time').getByText('Draft').waitFor()

  await go(/#\/app\/blog\/\d+\/edit/, () => choose('Bread & time', 'Edit Blog'))
  await page.getByLabel('Status').selectOption('Published')
  await go('#/app/blogs/my', () => save.tap())
  await row('Bread & time').getByText('a few seconds').waitFor()
  expect(await row('Bread & time').getByText('Draft').count()).toBe(0)

  await go(/#\/app\/blog\/\d+$/, () => page.getByRole('link', { name: /Bread & time/ }).tap())
  await page.getByRole('button', { name: 'Actions' }).tap()
  await page.getByRole('button', { name: 'Delete Blog' }).tap()
  await go('#/app/blogs/my', () => page.getByRole('button', { name: 'OK' }).tap())
  await row('A room of one’s own').waitFor()
  expect(await row('Bread & time').count()).toBe(0)
  expect(path()).toBe('#/app/blogs/my')
})

it('returns to the search results after an entry was edited from there', async () => {
  const { page, go } = await openApp({ at: '#/app/blogs/my' })
  await page.getByRole('button', { name: 'Search' }).tap()
  await page.getByRole('searchbox').fill('soup')
  await page.getByRole('button', { name: 'Search' }).last().tap()
  const rows = page.getByRole('listitem')
  await expect.poll(() => rows.count()).toBe(1)
  await rows.getByRole('button', { name: 'Actions' }).tap()
  await go(/edit$/, () => page.getByRole('button', { name: 'Edit Blog' }).tap())
  await go('#/app/blogs/my', () => page.getByRole('button', { name: 'Save' }).tap())
  expect(await rows.count()).toBe(1)
})

it('edits a word of a blog entry and deletes a map in it, and leaves the rest of its HTML unchanged', async () => {
  const map = '<iframe src="https://www.google.com/maps/embed" width="600"></iframe>'
  const sBody =
    '<p class="lead" style="color: #c00">One</p>\n<p>Film: <video controls src="/song/1.wav"></video></p>\n' +
    `<!-- pagebreak -->${map}\n<p>Two <a href="/x" rel="y">links</a></p>` +
    '<form><input name="childNodes"><input name="attributes">Three</form>'
  const { page, site, go } = await openApp({
    at: '#/app/blog/902/edit',
    prepare: site => void Object.assign(blogsOf(site)[1]!, { sBody }),
  })
  const box = page.getByRole('textbox', { name: 'Write Content' })
  await expect
    .poll(() => box.innerText())
    .toMatch(/One\s+Film: Video\s+Page break\s+Map\s+Two links\s+Other contentOther contentThree/)
  // A click beside a line puts the cursor at its end. The End key can't be used, because on a Mac it only scrolls.
  await box.getByText('One').click()
  await page.keyboard.type(' & a half')
  // Deletes the map with the backspace key, then types after the video.
  await box.getByText('Two').click({ position: { x: 1, y: 10 } })
  await page.keyboard.press('Backspace')
  await box.getByText('Video').click()
  await page.keyboard.type('!')
  await go('#/app/blogs/my', () => page.getByRole('button', { name: 'Save' }).tap())
  expect(site.asked('blog/edit')[0]!.sBody).toBe(
    sBody.replace('One', 'One &amp; a half').replace(map, '').replace('</video>', '</video>!'),
  )

  await go('#/app/blog/902')
  await page.locator('video').waitFor()
  await page.getByText('Three').waitFor()
})

const video = '<iframe src="https://www.youtube.com/embed/a1B2c3D4e_-"></iframe>'

it.each<[string, before: string, step: (box: Locator) => Promise<void>, after: string]>([
  ['behind a tapped video', `${video}<p>Us</p>`, box => box.getByText('Video').tap(), `${video}<p>HiUs</p>`],
  [
    'below a video',
    `<p>Us</p>${video}`,
    async box => box.tap({ position: { x: 100, y: (await box.boundingBox())!.height - 8 } }),
    `<p>Us</p>${video}Hi`,
  ],
  [
    'below a page break',
    `<p>Us</p><!-- pagebreak -->`,
    box => box.getByText('Page break').tap(),
    `<p>Us</p><!-- pagebreak -->Hi`,
  ],
  ['in place of everything', `${video}<p>Us</p>`, box => box.press('ControlOrMeta+a'), 'Hi'],
  [
    'in place of a line break and a word',
    '<p>Us</p><p>all</p>',
    async box => {
      await box.press('ControlOrMeta+Home')
      await box.press('End')
      await box.press('ControlOrMeta+Shift+End')
    },
    '<p>UsHi</p>',
  ],
  [
    'at the end after the Tab key',
    `${video}<p>Us</p>`,
    box => box.page().getByLabel('Comment Privacy').press('Tab'),
    `${video}<p>UsHi</p>`,
  ],
  [
    'where the cursor was before a look at another app',
    '<p>Us</p>',
    async box => {
      await box.press('Home')
      // The browser of the tests never loses the focus by itself.
      await box.evaluate(box => {
        document.hasFocus = () => false
        for (const event of ['blur', 'focus']) box.dispatchEvent(new Event(event))
      })
    },
    '<p>HiUs</p>',
  ],
])('types %s', async (_where, before, step, after) => {
  const { page, site, go } = await openApp({
    at: '#/app/blog/902/edit',
    prepare: site => void Object.assign(blogsOf(site)[1]!, { sBody: before }),
  })
  await step(page.getByRole('textbox', { name: 'Write Content' }))
  // Composes the word, as phones do.
  const keyboard = await page.context().newCDPSession(page)
  for (const text of ['H', 'Hi'])
    await keyboard.send('Input.imeSetComposition', { text, selectionStart: text.length, selectionEnd: text.length })
  await go('#/app/blogs/my', () => page.getByRole('button', { name: 'Save' }).tap())
  expect(site.asked('blog/edit')[0]!.sBody).toBe(after)
})

it('keeps the visible text in place when a missing picture above it finally loads, also on iPhones', async () => {
  const sBody = `<img src="/picture/lost.svg">${'<p>Word</p>'.repeat(50)}<p>Here</p>${'<p>Word</p>'.repeat(50)}`
  const { page, go } = await openApp({ prepare: site => void Object.assign(blogsOf(site)[0]!, { sBody }) })
  // Behaves like Safari on iPhones, which has no scroll anchoring.
  await page.addStyleTag({ content: '* { overflow-anchor: none !important }' })
  await page.route(/lost/, route => route.abort())
  await go('#/app/blogs')
  await go('#/app/blog/901', () => page.getByRole('listitem').getByText('On the road').first().tap())
  const picture = page.locator('img[src*=lost]')
  await expect.poll(() => picture.isHidden()).toBe(true)
  const line = page.getByText('Here', { exact: true })
  await line.scrollIntoViewIfNeeded()
  const place = await line.boundingBox()
  await page.context().setOffline(true)
  await page.unrouteAll()
  await page.context().setOffline(false)
  await expect.poll(() => picture.isVisible()).toBe(true)
  expect(await line.boundingBox()).toEqual(place)
})

it('shows Hebrew from right to left, also within English text', async () => {
  const { page } = await openApp({
    at: '#/app/blog/901',
    prepare(site) {
      site.members[1]!.sFullName = 'דנה'
      Object.assign(blogsOf(site)[0]!, { sTitle: 'שלום!', sBody: '<p>בוקר טוב.</p>' })
    },
  })
  const look = (text: string) => page.getByText(text).first().evaluate(readFromLeft)
  expect(await look('שלום')).toBe('!םולש')
  expect(await look('בוקר')).toBe('.בוט רקוב')
  expect(await look('by')).toMatch(/^by הנד · \d+ hours ago$/)
})

/** Returns the characters of a line in the order in which they appear on the screen, from left to right. */
function readFromLeft(line: Element): string {
  const signs: [left: number, sign: string][] = []
  const texts = document.createTreeWalker(line, NodeFilter.SHOW_TEXT)
  const range = document.createRange()
  while (texts.nextNode())
    for (const [i, sign] of [...texts.currentNode.textContent!].entries()) {
      range.setStart(texts.currentNode, i)
      range.setEnd(texts.currentNode, i + 1)
      const { left, width } = range.getBoundingClientRect()
      if (width) signs.push([left, sign])
    }
  return signs
    .sort(([a], [b]) => a - b)
    .map(([, sign]) => sign)
    .join('')
}
