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

it('lets two members talk in a discussion', async () => {
  const joana = await openApp({ at: '#/app/discussions' })
  const { page, site, go } = joana
  await go('#/app/discussion/groups', () => page.getByRole('tab', { name: 'Groups' }).tap())
  await go('#/app/discussion/user/901/goal_team', () => page.getByText('School garden').tap())
  const ana = await openApp({ at: '#/app/discussion/user/901/goal_team', site, member: 1 })

  const write = async ({ page }: typeof ana, text: string) => {
    await page.getByLabel('Add a comment').fill(text)
    await page.getByRole('button', { name: 'Post' }).tap()
    await expect.poll(() => page.getByLabel('Add a comment').inputValue()).toBe('')
  }
  await messages(page).last().getByText('Saturday at eight').waitFor()
  await write(ana, 'I’ll be there')
  await messages(page).last().getByText('I’ll be there').waitFor()
  expect(await messages(page).last().getByRole('button', { name: 'More' }).count()).toBe(0)

  // Older ones come on top, and what others write at the end: what is being read stays where it is.
  const place = page.getByText('Done. It comes on Thursday.').last()
  await scrollUp(page, 900)
  const count = await messages(page).count()
  const top = await getTop(place)
  await write(ana, 'With cake')
  await messages(page).getByText('With cake').waitFor()
  expect(await messages(page).count()).toBeGreaterThan(count)
  expect(Math.abs((await getTop(place)) - top)).toBeLessThan(3)

  site.next('goal/discussionAdd', 'refuse')
  await page.getByLabel('Add a comment').fill('Which cake?')
  await page.getByRole('button', { name: 'Post' }).tap()
  await page.getByRole('button', { name: 'OK' }).tap()
  await write(joana, 'Which cake?')
  const own = messages(page).last()
  await expect.poll(async () => (await getTop(own)) < 750).toBe(true)
  await own.getByRole('button', { name: 'More' }).tap()
  await go(/discussion\/edit\/\d+$/, () => own.getByRole('button', { name: 'Edit' }).tap())
  const box = page.getByRole('textbox')
  await box.press('Control+A')
  await box.press('Backspace')
  await page.getByRole('button', { name: 'Save' }).tap()
  await page.getByText('Please enter your comment').first().waitFor()
  await page.getByRole('button', { name: 'OK' }).tap()
  await box.pressSequentially('Apple  cake?')
  await go('#/app/discussion/user/901/goal_team', () => page.getByRole('button', { name: 'Save' }).tap())
  await own.getByText('Apple cake?').waitFor()

  await own.getByRole('button', { name: 'More' }).tap()
  await own.getByRole('button', { name: 'Delete' }).tap()
  await page.getByRole('button', { name: 'OK' }).tap()
  await messages(page).last().getByText('With cake').waitFor()
})
