import { expect, it } from 'vitest'
import { openApp } from './app.ts'

it('discovers people and follows them without leaving the list', async () => {
  const { page, site, go } = await openApp({ at: '#/app/user_discover/all' })
  await go('#/app/user_discover/author', () => page.getByRole('link', { name: 'More suggestions' }).nth(1).click())
  await page.getByRole('heading', { name: 'Authors you might like to follow' }).waitFor()
  await page.locator('ion-content').hover()
  await page.mouse.wheel(0, 3000)
  await expect.poll(() => site.asked('user/getDiscoverAuthor').map(data => data.iPage)).toEqual(['1', '2', '3'])

  const opened: string[] = []
  page.on('framenavigated', frame => opened.push(frame.url()))
  const row = page.getByRole('listitem').filter({ hasText: 'Marco Bellini' })
  for (const label of ['Follow', 'Unfollow', 'Follow'])
    await row.getByRole('button', { name: `${label} Marco Bellini`, exact: true }).dblclick({ delay: 50 })
  await row.getByRole('button', { name: 'Unfollow' }).waitFor()
  expect(site.asked('user/follow')).toEqual([{ iUserId: '3' }, { iUserId: '3' }])
  expect(opened).toEqual([])
})

it('opens the list of followed members from the menu, and leads back from any of its tabs in one step', async () => {
  const { page, site, go } = await openApp({ at: '#/app/goals' })
  await page.getByRole('button', { name: 'More' }).first().tap()
  await go('#/app/user/1/following', () => page.getByRole('link', { name: 'Following' }).tap())
  for (const name of ['Authors', 'Categories']) await page.getByRole('tab', { name }).tap()
  await page.getByText('Mindfulness').waitFor()
  const asked = site.asked('user/getFollowing').map(({ sType }) => sType)
  expect([...new Set(asked)]).toEqual([undefined, 'authors', 'channel'])
  await go('#/app/goals', () => page.getByRole('button', { name: 'Back' }).tap())
})

it('removes a friend, and keeps another one whose removal the site refuses', async () => {
  const { page, site } = await openApp({ at: '#/app/friends' })
  const remove = async (name: string) => {
    await page.getByRole('listitem').filter({ hasText: name }).getByRole('button', { name: 'Actions' }).click()
    await page.getByRole('button', { name: 'Remove Friend' }).click()
    await page.getByText('Do you want to remove this member').waitFor()
    await page.getByRole('button', { name: 'OK' }).click()
  }
  await remove('Ana Prado')
  await page.getByText('Action completed!').waitFor()
  expect(await page.getByRole('listitem').filter({ hasText: 'Ana Prado' }).count()).toBe(0)

  site.next('friend/delete', 'refuse')
  await remove('Marco Bellini')
  await page.getByText('The site refused this.').waitFor()
  expect(await page.locator('li').filter({ hasText: 'Marco Bellini' }).count()).toBe(1)
})

it('focuses the search box when the search opens, so that a name can be typed at once', async () => {
  const { page } = await openApp({ at: '#/app/friends' })
  await page.getByRole('button', { name: 'Search' }).tap()
  await page.keyboard.type('kofi')
  await page.keyboard.press('Enter')
  const rows = page.getByRole('listitem')
  await expect.poll(() => rows.allInnerTexts()).toEqual([expect.stringContaining('Kofi Mensah')])
})

it('searches for members only when the search is submitted, with the options in the panel', async () => {
  const { page, site } = await openApp({ at: '#/app/members' })
  const open = page.getByRole('button', { name: 'Search' }).first()
  const gender = page.getByLabel('Gender')
  await open.click()
  await gender.selectOption('Female')
  await open.click()
  await open.click()
  await page.getByRole('searchbox').press('Enter')
  await open.click()
  await gender.selectOption('Any')
  await page.getByRole('searchbox').press('Enter')
  await expect.poll(() => site.asked('member/fetch').map(query => query.iGender)).toEqual([undefined, '2', undefined])
})

it("edits a member's details and profile picture", async () => {
  const { page, site, go } = await openApp({ at: '#/app/user/1' })
  await go('#/app/user/edit-info/1')
  await page.getByLabel('First Name').fill('  ')
  await page.getByRole('button', { name: 'Save' }).click()
  await page.getByText('First name can not be empty').waitFor()
  await page.getByRole('button', { name: 'OK' }).click()
  await page.getByLabel('First Name').fill('Jo')
  await page.getByRole('button', { name: 'Save' }).click()
  await page.getByText('Your profile was saved.').waitFor()
  expect(site.asked('user/edit_info')).toMatchObject([{ id: '1', first_name: 'Jo', gender: 3 }])
  await expect.poll(() => page.evaluate(() => JSON.parse(localStorage.viewer).sTitle)).toBe('Jo Reis')

  const chooser = page.waitForEvent('filechooser')
  await go('#/app/user/edit-avatar/1')
  const picture = await page.screenshot({ type: 'jpeg' })
  await (await chooser).setFiles({ name: 'me.jpg', mimeType: 'image/jpeg', buffer: picture })
  const square = page.getByLabel('Selected part of the photo')
  await square.press('ArrowLeft')
  await page.getByRole('slider', { name: 'Size' }).press('ArrowDown')
  // In landscape format the picture is shown larger, and the selected part grows with it.
  await page.setViewportSize({ width: 780, height: 390 })
  await expect.poll(async () => (await square.boundingBox())?.width).toBe(160)
  await page.getByRole('button', { name: 'Save' }).click()
  await page.getByText('Edited successfully').waitFor()
  expect(site.asked('user/edit_avatar')).toMatchObject([
    { iUserId: '1', iWidth: '600', sCoordinates: expect.stringMatching(/^21\d.+:160:160$/) },
  ])
  expect(await page.evaluate(() => JSON.parse(localStorage.viewer).imgIcon)).toBe(`/upload/${site.uploads.length - 1}`)
})
