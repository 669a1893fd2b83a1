import { expect, it } from 'vitest'
import { mentors } from '../site/content/profiles.ts'
import { openApp } from './app.ts'

it("follows and blocks a member from their profile's menu, which stays open, and lists their followers", async () => {
  const { page, site, go } = await openApp({ at: '#/app/friends' })
  await go('#/app/user/3', () => page.getByRole('link', { name: 'Marco Bellini' }).click())
  await page.getByRole('article').first().waitFor()
  expect(site.asked('feed/fetch')).toEqual([
    { sItemType: 'user', iItemId: '3', iAmountOfFeed: '5', iMinId: '0', iMaxId: '0', sAction: 'more' },
  ])

  const followers = page.getByRole('button', { name: '40 Followers' })
  await page.getByRole('button', { name: 'Actions' }).first().click()
  const menu = page.locator('ion-modal')
  const row = (name: string) => menu.getByRole('button', { name, exact: true })
  await row('Follow').click()
  await row('Unfollow').waitFor()
  const confirm = (text: string) =>
    page.locator('ion-alert').filter({ hasText: text }).getByRole('button', { name: 'OK' }).click()
  site.next('user/block', 'refuse')
  await row('Block').click()
  await confirm('Do you want to block this member?')
  await confirm('The site refused this.')
  await row('Block').click()
  await confirm('Do you want to block this member?')
  await page.getByText('Blocked successfully').waitFor()
  await row('Un-Block').waitFor()
  expect(site.asked('user/block')).toEqual([{ iUserId: 3 }, { iUserId: 3 }])
  await row('Close').click()
  await menu.waitFor({ state: 'detached' })
  await page.getByRole('button', { name: 'Unfollow' }).waitFor()

  await followers.click()
  await go('#/app/user/4', () => menu.getByRole('link', { name: 'Priya Raman' }).click())
  await menu.waitFor({ state: 'detached' })
  expect(site.asked('user/getFollowers')[0]).toMatchObject({ iUserId: '3' })
})

it('requests no content of a hidden profile, and does not mistake an error for one', async () => {
  const { page, site, go, path } = await openApp({ at: '#/app/friends' })
  const notice = page.getByText('You can not view this profile because of its restrictions.')
  for (const address of ['#/app/user/14', '#/app/user_friends/14', '#/app/user/profile/article/14']) {
    await go(address)
    await notice.waitFor()
  }
  await page.getByRole('heading', { name: 'Ellen Vos', exact: true }).waitFor()
  expect(site.calls.map(({ api }) => api)).not.toContain('feed/fetch')
  expect(site.asked('friend/fetch').filter(({ iUserId }) => iUserId)).toEqual([])
  expect(site.asked('user/articleUserList')).toEqual([])

  site.next('user/detail', 'refuse')
  await page.evaluate(() => void (location.hash = '#/app/user/2'))
  await page.getByText('The site refused this.').waitFor()
  await expect.poll(path).toBe('#/app/user/profile/article/14')
})

it('shows the offers of a mentor, and keeps the links in their overview when they edit it', async () => {
  const { page, site, go } = await openApp({
    at: '#/app/user/6',
    // Signs in as a mentor.
    prepare: ({ members, sessions }) => {
      const [mentor] = members.splice(5, 1)
      members.unshift(mentor!)
      sessions.set('sample-token', mentor!)
    },
  })
  await page.getByRole('tab', { name: 'Goal Maps' }).waitFor()
  await page.getByRole('button', { name: 'View All' }).first().click()
  await page.getByRole('article').filter({ hasText: 'From the sofa to 5 km' }).waitFor()

  await page.getByRole('tab', { name: 'Overview' }).click()
  const edit = async () => {
    await page.getByRole('button', { name: 'Edit', exact: true }).click()
    await page.getByRole('button', { name: 'Edit Overview' }).click()
  }
  const box = page.getByLabel('Overview', { exact: true }).and(page.getByRole('textbox'))
  const save = page.locator('ion-modal').getByRole('button', { name: 'Save' })
  await edit()
  expect(await box.innerText()).toMatch(/left behind\.\s+Write to me before your first race, or read how others began/)
  await save.click()
  await box.waitFor({ state: 'detached' })
  expect(site.asked('user/edit_overview')).toEqual([])

  await edit()
  await box.press('ControlOrMeta+A')
  await box.press('ArrowRight')
  await box.pressSequentially(' Slow <first')
  site.next('user/edit_overview', 'refuse')
  await save.click()
  await page.getByRole('button', { name: 'OK' }).click()
  await save.click()
  const sOverview = mentors[6]!.sOverview.replace('Sundays.', 'Sundays. Slow &lt;first')
  await expect.poll(() => site.asked('user/edit_overview').at(-1)).toEqual({ id: 6, sOverview })
  await go('#/app/user_about/6')
  await go('#/app/user/6', () => page.getByRole('button', { name: 'Back' }).click())
  await page.getByRole('button', { name: 'Read more' }).click()
  await page.getByText('Slow <first').waitFor()
  await page.getByRole('link', { name: 'how others began' }).waitFor()
})

it("changes the member's own cover, deletes an article, and searches another member's friends", async () => {
  const { page, site, go } = await openApp({ at: '#/app/user/1' })
  const back = page.getByRole('button', { name: 'Back' })
  await page.getByRole('button', { name: 'Actions' }).first().click()
  const chooser = page.waitForEvent('filechooser')
  await go('#/app/user/edit-cover/1', () => page.getByRole('button', { name: 'Edit Cover Photo' }).click())
  const picture = await page.screenshot({ type: 'jpeg' })
  await (await chooser).setFiles({ name: 'cover.jpg', mimeType: 'image/jpeg', buffer: picture })
  await go('#/app/user/1', () => page.getByRole('button', { name: 'Save' }).click())
  await page.locator('.cover img').waitFor()

  await page.getByRole('button', { name: 'Actions' }).first().click()
  await go('#/app/user/profile/article/1', () => page.getByRole('button', { name: 'Posts' }).click())
  const posts = page.getByRole('article')
  await posts.first().waitFor()
  const before = await posts.count()
  await posts.first().getByRole('button', { name: 'Delete' }).click()
  await page.getByRole('button', { name: 'OK' }).click()
  await expect.poll(() => posts.count()).toBe(before - 1)
  expect(site.asked('goal/postDelete')).toEqual([{ iInsightId: 34 }])
  // The next article was already deleted elsewhere, so the site refuses. It disappears all the same.
  const gone = await posts.first().innerText()
  site.next('goal/postDelete', { change: () => ({ error_code: 1, error_message: 'Nothing there.' }) })
  await posts.first().getByRole('button', { name: 'Delete' }).click()
  await page.getByRole('button', { name: 'OK' }).click()
  await page.locator('ion-alert').filter({ hasText: 'Nothing there.' }).getByRole('button', { name: 'OK' }).click()
  await expect.poll(() => posts.first().innerText()).not.toBe(gone)
  await page.getByRole('tab', { name: 'Photos' }).click()
  await page.getByText('Photo · 2 Views').waitFor()
  await go('#/app/user/1', () => back.click())

  await go('#/app/user_friends/2')
  await page.getByRole('button', { name: 'Search' }).first().click()
  await page.getByRole('searchbox').fill('ingrid')
  await page.getByRole('searchbox').press('Enter')
  await expect.poll(() => page.getByRole('listitem').count()).toBe(1)
  expect(site.asked('friend/fetch').at(-1)).toMatchObject({
    iUserId: '2',
    sSearch: 'ingrid',
    fields: 'id,title,friend,imgIcon,mutualFriendCount',
  })
})
