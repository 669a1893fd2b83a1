import { expect, it } from 'vitest'
import { openApp } from './app.ts'

it('writes to a friend who is found by name, and lists the message among the sent ones', async () => {
  const { page, site, go } = await openApp({ at: '#/app/goals' })
  const button = (name: string) => page.getByRole('button', { name, exact: true })
  const to = page.getByRole('searchbox', { name: 'To' })
  const subject = page.getByRole('textbox', { name: 'Subject' })
  await button('More').first().tap()
  await button('Messages 2').tap()
  await page.locator('ion-modal').getByText('Saturday by the lake').waitFor()
  await go('#/app/messages/add', () => page.getByRole('link', { name: 'New Message' }).tap())

  await button('Send').tap()
  await page.getByText('Please choose a recipient').last().waitFor()
  await button('OK').tap()
  // The message is still there after the member has searched for a friend.
  await page.getByRole('textbox', { name: 'Message' }).fill('Are you free\n\non Sunday? ')
  await to.fill('fo')
  await expect.poll(() => site.asked('friend/fetch').at(-1)).toMatchObject({ sSearch: 'fo', iAmountOfFriend: '20' })
  expect(await subject.count()).toBe(0)
  await to.fill('kofi')
  await button('Kofi Mensah').tap()
  await subject.fill('Sunday & cake')
  await go('#/app/messages/sent', () => button('Send').tap())
  const row = page.getByRole('listitem').filter({ hasText: 'Sunday & cake' })
  await row.getByText('Kofi Mensah').waitFor()
  // The preview shows line breaks as spaces. Otherwise the empty line would hide the rest of the text.
  await row.getByText('Are you free on Sunday?').waitFor()
  expect(site.asked('message/compose')).toEqual([
    { sUserIds: '7', sSubject: 'Sunday & cake', sText: 'Are you free\n\non Sunday?' },
  ])
})

it('finds a message that was begun on a friend’s profile also if the friend is chosen in a new message', async () => {
  const { page, site, go } = await openApp({ at: '#/app/user/2' })
  const address = /^#\/app\/messages\/add\/user\/2\//
  const text = page.getByRole('textbox', { name: 'Message' })
  await go(address, () => page.getByRole('link', { name: 'Message' }).tap())
  await text.fill('Dear Ana, so much has happened.')
  await go('#/app/messages')
  const openNewMessage = () =>
    go('#/app/messages/add', () => page.getByRole('link', { name: 'Add', exact: true }).tap())
  await openNewMessage()
  const choose = async (name: string) => {
    await page.getByRole('searchbox', { name: 'To' }).fill(name)
    await page.getByRole('button', { name }).tap()
  }
  // Not while the new message is for others, too.
  for (const name of ['Kofi Mensah', 'Ana Prado', 'Marco Bellini']) await choose(name)
  for (const name of ['Kofi Mensah', 'Marco Bellini', 'Ana Prado'])
    await page.getByRole('button', { name: `Remove ${name}` }).tap()
  await go(address, () => choose('Ana Prado'))
  expect(await text.inputValue()).toBe('Dear Ana, so much has happened.')

  await page.getByRole('textbox', { name: 'Subject' }).fill('Hello')
  await go('#/app/messages/sent', () => page.getByRole('button', { name: 'Send' }).tap())
  expect(site.asked('message/compose')).toMatchObject([{ sUserIds: '2', sSubject: 'Hello' }])
  await openNewMessage()
  expect(await page.getByRole('button', { name: /Remove/ }).count()).toBe(0)
})

it('replies to a conversation with a photo at the second try, and deletes the conversation', async () => {
  const { page, site, go } = await openApp({ at: '#/app/goals' })
  await go('#/app/messages')
  const button = (name: string) => page.getByRole('button', { name, exact: true })
  await go('#/app/message/61', () => page.getByText('Saturday by the lake').tap())
  const text = page.getByText('Eight o’clock?')
  await text.dblclick({ position: { x: 10, y: 10 } })
  // The text of a message can be selected, so that members can copy it.
  const getMarked = () => page.evaluate(() => getSelection()!.toString())
  expect(await getMarked()).not.toBe('')
  await page.getByRole('heading', { name: 'Saturday by the lake' }).tap()
  expect(await getMarked()).toBe('')
  const picture = await page.screenshot({ type: 'jpeg' })
  await page.getByText('Who comes along').scrollIntoViewIfNeeded()
  await go('#/app/message/61/reply', () => button('Reply').tap())

  const chooser = page.waitForEvent('filechooser')
  await button('Select From Gallery').tap()
  await (await chooser).setFiles({ name: 'boat.jpg', mimeType: 'image/jpeg', buffer: picture })
  await button('Remove').waitFor()
  await page.getByLabel('Reply Message...').fill(' Seven! ')
  site.next('message/reply', 'refuse')
  await button('Send').tap()
  await page.getByText('The site refused this.').waitFor()
  await button('OK').tap()
  site.next('message/reply', 'slow')
  await go('#/app/message/61', async () => {
    await button('Send').tap()
    await page.getByLabel('Saving').waitFor()
    // The photo can't be removed while it's being sent.
    await button('Remove').tap({ force: true })
    expect(await button('Remove').count()).toBe(1)
  })

  const sent = { iItemId: '61', sText: 'Seven!', attachmentData: { photo_id: expect.any(Number), type: 'photo' } }
  expect(site.asked('message/reply')).toEqual([sent, sent])
  const [{ photo_id }] = site
    .asked('message/reply')
    .slice(1)
    .map(({ attachmentData }) => attachmentData)
  const answer = page.getByRole('article').last()
  // In sight, although the member had scrolled up before.
  await expect.poll(async () => (await answer.getByText('Seven!').boundingBox())?.y).toBeLessThan(750)
  // Not the name of its file, which the site sends as its title.
  await answer.getByText('Photo', { exact: true }).waitFor()
  expect(await answer.locator(`a[href="#/app/album_photo/${photo_id}"] img`).count()).toBe(1)
  // The site sends a conversation as a whole, so no further pages are requested.
  expect(site.asked('message/detail')).toEqual([{ iItemId: '61' }, { iItemId: '61' }])

  await button('Actions').tap()
  await button('Delete').tap()
  await page.getByText('Are you sure you want to delete this conversation?').waitFor()
  await go('#/app/messages', () => button('OK').tap())
  await page.getByText('Your scarf').waitFor()
  expect(await page.getByText('Saturday by the lake').count()).toBe(0)
  expect(site.asked('message/delete')).toEqual([{ iItemId: '61' }])
  await go('#/app/goals', () => page.getByRole('button', { name: 'Back' }).tap())
})
