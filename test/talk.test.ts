import type { Locator, Page } from 'playwright-core'
import { expect, it } from 'vitest'
import { openApp } from './app.ts'

const messages = (page: Page) => page.locator('article')
const getTop = async (message: Locator) => Math.round((await message.boundingBox())!.y)
const scrollUp = (page: Page, distance: number) =>
  page.locator('ion-content').evaluate(async (content: HTMLIonContentElement, distance) => {
    const area = await content.getScrollElement()
    area.scrollTo(0, area.scrollHeight - area.clientHeight - distance)
  }, distance)

it('lets two members write to each other in a discussion', async () => {
  const joana = await openApp({ at: '#/app/discussions' })
  const { page, site, go } = joana
  await go('#/app/discussion/groups', () => page.getByRole('tab', { name: 'Groups' }).tap())
  await page.getByRole('button', { name: 'Discussions' }).and(page.locator('[aria-current]')).waitFor()
  await go('#/app/discussion/user/901/goal_team', () => page.getByText('School garden').tap())
  const ana = await openApp({ at: '#/app/discussion/user/901/goal_team', site, member: 1 })

  const write = async ({ page }: typeof ana, text: string) => {
    await page.getByLabel('Add a comment').fill(text)
    await page.getByRole('button', { name: 'Post' }).tap()
    await expect.poll(() => page.getByLabel('Add a comment').inputValue()).toBe('')
  }
  await messages(page).last().getByText('Saturday at eight').waitFor()
  // The last message stays visible when the phone is rotated.
  await page.setViewportSize({ width: 844, height: 390 })
  await expect.poll(() => getTop(messages(page).last())).toBeLessThan(300)
  await page.setViewportSize({ width: 390, height: 844 })
  await page.locator('img[src*=lake]').tap()
  await page.getByRole('button', { name: 'Close' }).tap()
  await write(ana, 'I’ll be there')
  await messages(page).last().getByText('I’ll be there').waitFor()
  expect(await messages(page).last().getByRole('button', { name: 'More' }).count()).toBe(0)

  // Older messages are added above, and new ones below. Neither moves the message that the member is reading.
  const place = page.getByText('Done. It comes on Thursday.').last()
  let answer: (() => void) | undefined
  site.next('goal/discussionUserFetch', { change: page => new Promise<void>(done => (answer = done)).then(() => page) })
  await scrollUp(page, 9000)
  await expect.poll(() => answer).toBeDefined()
  await scrollUp(page, 9000)
  const count = await messages(page).count()
  const top = await getTop(place)
  answer!()
  await write(ana, 'With cake')
  await messages(page).getByText('With cake').waitFor()
  await expect.poll(() => messages(page).count()).toBeGreaterThan(count + 1)
  expect(Math.abs((await getTop(place)) - top)).toBeLessThan(3)
  const news = page.getByRole('button', { name: 'New messages' })
  await news.tap()
  await news.waitFor({ state: 'detached' })
  await expect.poll(async () => (await getTop(messages(page).last())) < 750).toBe(true)

  site.next('goal/discussionAdd', 'refuse')
  await page.getByLabel('Add a comment').fill('Which cake?')
  await page.getByRole('button', { name: 'Post' }).tap()
  await page.getByRole('button', { name: 'OK' }).tap()
  await write(joana, 'Which cake?')
  const own = messages(page).last()
  await expect.poll(async () => (await getTop(own)) < 750).toBe(true)
  await page.getByLabel('Add a comment').fill('Half a')
  await own.getByRole('button', { name: 'More' }).tap()
  await go(/discussion\/edit\/\d+$/, () => own.getByRole('button', { name: 'Edit' }).tap())
  const box = page.getByRole('textbox')
  await box.press('ControlOrMeta+A')
  await box.press('Backspace')
  await page.getByRole('button', { name: 'Save' }).tap()
  await page.getByText('Please enter your comment').first().waitFor()
  await page.getByRole('button', { name: 'OK' }).tap()
  await box.pressSequentially('Apple  cake?')
  await go('#/app/discussion/user/901/goal_team', () => page.getByRole('button', { name: 'Save' }).tap())
  await own.getByText('Apple cake?').waitFor()
  expect(await page.getByLabel('Add a comment').inputValue()).toBe('Half a')

  await own.getByRole('button', { name: 'More' }).tap()
  await own.getByRole('button', { name: 'Delete' }).tap()
  await page.getByRole('button', { name: 'OK' }).tap()
  await messages(page).last().getByText('With cake').waitFor()

  // Many new messages don't take away an older one that the member was reading when they left.
  await scrollUp(page, 150)
  const reading = messages(page).getByText('With cake')
  const readingTop = await getTop(reading)
  await go('#/app/privacy')
  const token = site.signIn(site.members[1]!)
  const data = { iId: '901', sType: 'goal_team', sBody: 'See you there' }
  for (let i = 0; i < 60; i++) await site.handle({ api: 'goal/discussionAdd', method: 'POST', token, data })
  await go('#/app/discussion/user/901/goal_team', () => page.getByRole('button', { name: 'Back' }).tap())
  await messages(page).getByText('See you there').first().waitFor({ state: 'attached' })
  expect(Math.abs((await getTop(reading)) - readingTop)).toBeLessThan(3)
})

it('shows the map of a team, and discusses one of its checkpoints', async () => {
  const { page, site, go } = await openApp({ at: '#/app/team_goal/1' })
  await go('#/app/team_goal_roadmap/1', () => page.getByText('Road Map').tap())
  await page.getByRole('button', { name: 'Core Values' }).tap()
  await page.getByText('Patience. And cake.').waitFor()
  await page.getByRole('button', { name: 'Checkpoint' }).tap()
  const unread = page.getByRole('img', { name: 'Unread' })
  await unread.waitFor()
  const open = () => go(/#\/app\/checkpoint\/1\/51\//, () => page.getByText('How was your week?').tap())
  await open()
  await go('#/app/team_goal_roadmap/1', () => page.getByRole('button', { name: 'Back' }).tap())
  await expect.poll(() => unread.count()).toBe(0)
  site.next('goal/emoticons', 'refuse')
  await open()

  const own = messages(page).last()
  await own.getByText('No frost').waitFor()
  expect(await page.getByRole('button', { name: 'Send' }).count()).toBe(0)
  await page.getByRole('textbox').tap()
  await page.getByRole('button', { name: 'Emoticons' }).tap()
  await page.getByRole('button', { name: 'Try again' }).tap()
  await page.getByRole('tab', { name: 'Food' }).tap()
  await page.getByRole('button', { name: '🥕' }).tap()
  await page.keyboard.type('Yum')
  await page.getByRole('button', { name: 'Send' }).dblclick()
  await own.locator('img[src*="%F0%9F%A5%95"]').waitFor()
  const carrot = '<img class="emojioneemoji" src="/picture/emoji-🥕.svg">Yum'
  expect(site.asked('goal/postCheckpoint')).toEqual([
    { iId: '51', sSubject: 'How was your week?', sBody: carrot, sub_object_id: '51', sub_object_type: 'goal_series' },
  ])

  await own.getByRole('button', { name: 'More' }).tap()
  await go(/checkpoint_edit\/\d+$/, () => own.getByRole('button', { name: 'Edit' }).tap())
  await page.locator('.rich-box:focus').waitFor()
  await page.keyboard.type(' Fifty!')
  await page.getByRole('textbox').locator('img').tap()
  await page.keyboard.type('!')
  await go(/#\/app\/checkpoint\/1\/51\//, () => page.getByRole('button', { name: 'Save' }).tap())
  await own.getByText('Fifty!').waitFor()
  expect(site.asked('goal/actionSave')[0]!.sBody.replace('&nbsp;', ' ')).toBe(carrot.replace('Yum', '!Yum Fifty!'))
  await go('#/app/team_goal_roadmap/1', () => page.getByRole('button', { name: 'Back' }).tap())
  await page.getByText('Patience. And cake.').waitFor()
})

it('shows the documents of a sports team, and downloads one', async () => {
  const { page, site, go } = await openApp({ at: '#/app/team_goal_roadmap_sport/2' })
  await page.getByRole('button', { name: 'Schedules' }).tap()
  await go('#/app/roadmap/602', () => page.getByRole('button', { name: 'Winter schedule & holidays' }).tap())
  await page.getByText('by the boathouse').waitFor()
  expect(site.asked('goal/getDocument')).toEqual([{ iId: '602' }])
  await go('#/app/team_goal_roadmap_sport/2', () => page.getByRole('button', { name: 'Back' }).tap())

  await page.getByRole('button', { name: 'Hype Videos' }).tap()
  await page.getByRole('button', { name: 'Last summer' }).tap()
  await page.locator('.viewer iframe').waitFor()
  expect(await page.getByRole('button', { name: 'Download' }).count()).toBe(0)
  await page.getByRole('button', { name: 'Close' }).tap()
  await page.getByRole('button', { name: 'What is it for?' }).tap()
  const file = page.waitForEvent('download')
  await page.getByRole('button', { name: 'Download' }).tap()
  expect((await file).suggestedFilename()).toBe('What is it for 2026.svg')
})
