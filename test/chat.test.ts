import { expect, it } from 'vitest'
import { chatsOf } from '../site/content/chats.ts'
import { openApp } from './app.ts'

it('finds a friend by name, exchanges messages, and shows on other screens that a new one has arrived', async () => {
  const { page, site, go } = await openApp({
    at: '#/app/goals',
    prepare: site => (site.settings.chat_module = 'chat'),
  })
  const button = (name: string) => page.getByRole('button', { name, exact: true })
  const box = page.getByRole('textbox', { name: 'Your Message' })
  await button('More').first().tap()
  await go('#/app/chat', () => button('Chat').tap())
  await button('Search').first().tap()
  await page.getByPlaceholder('Search friends').fill('(')
  await page.getByText('Kofi Mensah').waitFor()
  await page.getByPlaceholder('Search friends').fill('lea')
  await page.getByText('Léa Fontaine').waitFor()
  await page.getByPlaceholder('Search friends').fill('PRADO ')
  await page.getByText('Kofi Mensah').waitFor({ state: 'detached' })
  await page.getByText('Ana Prado').tap()

  const modal = page.locator('ion-modal')
  await modal.getByText('Give me ten minutes!').waitFor()
  expect(await button('Send').isDisabled()).toBe(true)
  site.next('chat/sendmessage', 'slow')
  await box.fill('Nine <3')
  await button('Send').tap()
  await modal.getByText('Sending...').waitFor()
  expect(await box.inputValue()).toBe('')
  await modal.getByText('Sending...').waitFor({ state: 'detached' })
  await modal.getByText('Nine <3').waitFor()
  // Screen readers announce the author. Other members recognise them by the side on which the message stands.
  await modal.getByRole('article').last().getByText('You', { exact: true }).waitFor()
  const user_id = 1
  const about = { iItemId: 2, sItemType: 'chat' }
  expect(site.asked('chat/sendmessage')).toEqual([{ sMessage: 'Nine &lt;3', ...about, user_id }])
  await modal.locator('ion-content').evaluate(async (content: HTMLIonContentElement) => {
    const area = await content.getScrollElement()
    area.scrollTo(0, 0)
  })
  const first = { iMessageAmount: 10, ...about, sAction: 'more', user_id }
  expect(site.asked('chat/getmessages')[0]).toEqual(first)
  await expect.poll(() => site.asked('chat/getmessages')).toContainEqual({ ...first, iMaxId: expect.any(Number) })

  // The member writes on the website, and Ana answers. The app receives the answer first, and the member's message later.
  // Neither moves the older messages that the member is reading.
  const read = (await modal.getByText('Flat, and in the shade.').elementHandle())!
  await read.scrollIntoViewIfNeeded()
  const place = await read.boundingBox()
  const { write } = chatsOf(site)
  write({ from: 1, to: 2, text: 'On my way' })
  write({ from: 2, to: 1, text: 'At last!' })
  await modal.getByText('On my way').waitFor()
  expect(await read.boundingBox()).toEqual(place)

  await button('Back').tap()
  await modal.waitFor({ state: 'detached' })
  await button('Settings').tap()
  await button('Unmute Notification').tap()
  await go('#/app/newsfeed')
  await go('#/app/chat', () => button('New messages 0').tap())
  // A push leads to this address. After that, "Back" doesn't lead to the list of chats a second time.
  await go('#/app/chat/3')
  await modal.getByRole('button', { name: 'Back' }).tap()
  await modal.waitFor({ state: 'detached' })
  await go('#/app/newsfeed', () => button('Back to News Feed').tap())
  const ana = await openApp({ at: '#/app/chat/1', site, member: 1 })
  await ana.page.getByRole('textbox', { name: 'Your Message' }).fill('I can see you')
  await ana.page.getByRole('button', { name: 'Send' }).tap()
  await go('#/app/chat/2', () => button('New messages 1').tap())
  await modal.getByText('I can see you').waitFor()

  // From Marco's profile, "Back" leads to the conversation with him. The address still names the one with Ana.
  await button('Back').tap()
  await modal.waitFor({ state: 'detached' })
  await page.getByText('Marco Bellini').tap()
  await go('#/app/user/3', () => modal.locator('.poster:visible').last().tap())
  await modal.waitFor({ state: 'detached' })
  await go('#/app/chat/2', () => page.getByRole('button', { name: 'Back' }).tap())
  await modal.getByRole('heading', { name: 'Marco Bellini' }).waitFor()
})

it.each(['chat', 'cometchat', 'vtchat'])(
  'neither loses nor duplicates messages in "%s" when the connection breaks',
  async kind => {
    let isCut = false
    const { page, site, go } = await openApp({
      at: `#/app/${kind}/2`,
      prepare(site) {
        site.settings.chat_module = kind
        const { connect } = site
        site.connect = socket => {
          connect(socket)
          const { onmessage } = socket
          socket.onmessage = event => isCut || onmessage!(event)
        }
      },
    })
    const ana = await openApp({ at: `#/app/${kind}/1`, site, member: 1 })
    const write = async ({ page }: typeof ana, text: string) => {
      await page.getByRole('textbox', { name: 'Your Message' }).fill(text)
      await page.getByRole('button', { name: 'Send' }).tap()
    }
    const said = ({ page }: Pick<typeof ana, 'page'>) => page.locator('article:visible .text')
    await write({ page } as typeof ana, 'One')
    await said(ana).getByText('One', { exact: true }).waitFor()

    // The member leaves the conversation, and then the phone ends the app.
    const api = kind === 'cometchat' ? 'cometchat/chat/sendmessage' : 'chat/sendmessage'
    site.next(api, { reply: new Promise(() => {}) })
    isCut = true
    await write({ page } as typeof ana, 'Two')
    await said({ page }).getByText('Two', { exact: true }).waitFor()
    await go('#/app/newsfeed')
    await go(`#/app/${kind}`, () => page.getByRole('link', { name: 'Chat', exact: true }).tap())
    await go(`#/app/${kind}/2`)
    await said({ page }).getByText('Two', { exact: true }).waitFor()
    await page.clock.install()
    await page.reload()
    // Until half a minute has passed, the message may still turn out to have arrived, so there is no "Try again" yet.
    await said({ page }).getByText('Two', { exact: true }).waitFor()
    await page.clock.fastForward(30_000)
    const again = page.getByRole('button', { name: 'Try again' })
    await again.waitFor()
    isCut = false
    await again.tap()
    await said(ana).getByText('Two', { exact: true }).waitFor()
    await again.waitFor({ state: 'detached' })

    // More messages than fit a page arrive while the app is offline.
    await page.context().setOffline(true)
    const texts = Array.from({ length: 12 }, (_, i) => `Number ${i + 1}`)
    for (const text of texts) {
      await write(ana, text)
      await said(ana).getByText(text, { exact: true }).waitFor()
    }
    await page.context().setOffline(false)
    await expect.poll(async () => (await said({ page }).allTextContents()).slice(-14)).toEqual(['One', 'Two', ...texts])

    // A message that arrives after the member has left the conversation stays unread, although "Back" would lead there.
    await go('#/app/user/2', () => page.locator('.poster:visible').last().tap())
    await write(ana, 'Bye')
    await go(`#/app/${kind}`)
    await page.getByRole('img', { name: 'Unread' }).waitFor()
    await page.getByText('Ana Prado').tap()
    await write({ page } as typeof ana, 'See you')
    await said(ana).getByText('See you', { exact: true }).waitFor()
    // The app always sends ids as strings, although the list of chats has them as numbers.
    const ids = site.frames.flatMap(({ data }) => data.iReceiverId ?? [])
    expect(ids.filter(id => typeof id !== 'string')).toEqual([])
  },
)

it('also sends the word that the keyboard is still composing, as Android keyboards do with every word', async () => {
  const { page, site } = await openApp({ at: '#/app/vtchat/2' })
  await page.getByRole('textbox').last().tap()
  const tools = await page.context().newCDPSession(page)
  await tools.send('Input.insertText', { text: 'See ' })
  await tools.send('Input.imeSetComposition', { text: 'you', selectionStart: 3, selectionEnd: 3 })
  // The composition must end. Otherwise the keyboard could insert the word again with the next letter.
  const end = page.evaluate(() => new Promise(done => addEventListener('compositionend', () => done(true))))
  await page.getByRole('button', { name: 'Send', exact: true }).dblclick()
  await expect.poll(() => site.frames.at(-1)?.data.sText).toBe('See you')
  await end
  // The text box keeps the focus, so the keyboard stays open for the next message.
  expect(await page.locator('textarea:focus').count()).toBe(1)
})

it('restores an unsent message after the phone has ended the app, but only in the chat with that friend', async () => {
  const { page } = await openApp({ at: '#/app/chat' })
  const box = page.locator('ion-modal').getByRole('textbox', { name: 'Your Message' })
  const open = (name: string) => page.getByText(name).tap()
  await open('Ana Prado')
  await box.fill('Only for you')
  const address = page.url()
  await page.goto('about:blank')
  await page.goto(address)
  await open('Marco Bellini')
  await box.waitFor()
  expect(await box.inputValue()).toBe('')
  await page.getByRole('button', { name: 'Back' }).last().tap()
  await box.waitFor({ state: 'detached' })
  await open('Ana Prado')
  await expect.poll(() => box.inputValue()).toBe('Only for you')
})

it('sends emoticons, stickers and photos over a WebSocket, and shows old conversations', async () => {
  const { page, site, go } = await openApp({
    at: '#/app/vtchat/5',
    prepare: site => site.next('user/detail', 'lose'),
  })
  const button = (name: string) => page.getByRole('button', { name, exact: true })
  const box = page.getByRole('textbox', { name: 'Your Message' })
  const wait = page.getByText('Establishing connection. Please wait...')
  const address = page.url()
  await wait.waitFor()
  await box.fill('Well done ')
  expect(await button('Send').isDisabled()).toBe(true)
  await wait.waitFor({ state: 'detached' })
  await page.getByRole('heading', { name: 'Tomás Oliveira' }).waitFor()
  await page.context().setOffline(true)
  await wait.waitFor()
  await page.context().setOffline(false)
  await wait.waitFor({ state: 'detached' })

  await button('Emoticons').tap()
  await button('🎉').tap()
  await button('Send').tap()
  const rows = page.getByRole('article')
  await rows.last().getByText('Well done').locator('img').waitFor()
  // Below a long text, the added emoticon is still in sight.
  await box.fill('Well done\n'.repeat(9))
  await box.evaluate(area => area.scrollTo(0, 0))
  await button('🎉').tap()
  await expect.poll(() => box.evaluate(area => area.scrollTop)).toBeGreaterThan(0)
  await box.fill('And')
  await page.getByRole('tab', { name: 'Sticker' }).tap()
  await button('🏆').tap()
  await rows.last().locator('img[src*="emoji-%F0%9F%8F%86"]').waitFor()
  expect(await box.inputValue()).toBe('And')

  // Photos are also sent if the member leaves the conversation during the upload.
  const picture = await page.screenshot({ type: 'jpeg' })
  const choose = async (start = 'Add photo') => {
    const chooser = page.waitForEvent('filechooser')
    await button(start).last().tap()
    await button('Select From Gallery').tap()
    await (await chooser).setFiles([1, 2].map(n => ({ name: `${n}.jpg`, mimeType: 'image/jpeg', buffer: picture })))
  }
  site.next('vtchat/upload', 'refuse')
  await choose()
  await button('OK').tap()
  site.next('vtchat/upload', 'slow')
  await choose()
  await expect.poll(() => site.asked('vtchat/upload').length).toBe(2)
  await button('Actions').tap()
  await go('#/app/vtchat/5/history', () => button('View old conversations').tap())
  const getSent = () => site.frames.filter(({ action }) => action !== 'authConnectionWithPlatform')
  await expect.poll(() => getSent().length).toBe(3)

  const about = { iReceiverId: '5', sUserIdHash: 'member-1' }
  const file = { id: expect.any(Number), name: '[Untitled].jpg', type: 'image/jpeg' }
  expect(getSent()).toEqual([
    { action: 'sendMessageAsText', data: { ...about, sText: 'Well done (party)' } },
    { action: 'sendMessageAsText', data: { ...about, iStickerId: 6, sText: '' } },
    { action: 'sendMessageWithFiles', data: { ...about, files: expect.any(String), sText: '' } },
  ])
  expect(JSON.parse(getSent()[2]!.data.files)).toEqual([file, file])

  await page.getByRole('tab', { name: '30 days' }).tap()
  await expect.poll(() => site.asked('vtchat/getOldConversation').at(-1)).toMatchObject({ sType: 'month' })
  const photo = rows.last().getByRole('button', { name: 'Show photo' }).first()
  await photo.waitFor()
  expect(await rows.last().innerText()).not.toContain('Untitled')
  await photo.tap()
  await page.locator('.viewer img').waitFor()

  // The phone ends the app during an upload. The next start sends the photos.
  await page.goto('about:blank')
  await page.goto(address)
  await rows.last().waitFor()
  site.next('vtchat/upload', { reply: new Promise(() => {}) })
  await choose()
  await expect.poll(() => site.asked('vtchat/upload').length).toBe(4)
  await page.reload()
  await expect.poll(() => getSent().length).toBe(4)
  // If the phone has deleted the photos of the first message, which was refused, the member has to choose them again.
  await page.evaluate(() => caches.delete('picked-photos'))
  await page.reload()
  await rows.last().getByText('2 photos not sent').waitFor()
  await choose('Choose again')
  await expect.poll(() => getSent().length).toBe(5)
})
