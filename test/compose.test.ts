import { expect, it } from 'vitest'
import { toPostMarkup } from '../site/content/markup.ts'
import { makePost, postsOf } from '../site/content/posts.ts'
import { relationsOf } from '../site/content/relations.ts'
import type { Site } from '../site/site.ts'
import { openApp } from './app.ts'

it('writes a post with a mention, an emoticon, tagged friends, an audience and a photo, and keeps all of it if the site refuses', async () => {
  const { page, site, go, path } = await openApp({ at: '#/app/newsfeed' })
  const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true })
  await page.getByRole('article').first().waitFor()
  const picture = await page.screenshot({ type: 'jpeg' })
  await go('#/app/feed/add/default', () => page.getByRole('link', { name: 'Write' }).click())

  const text = page.getByLabel("What's on your mind...")
  await expect.poll(() => text.evaluate(box => box === document.activeElement)).toBe(true)
  await page.keyboard.type('Hello @ana prado ')
  await page.getByRole('status').getByText('Mention: Ana Prado').waitFor()
  await button('Ana Prado').click()
  await button('Emoticons').click()
  await button('grin').click()
  // The phone's back key hides the emoticons, and doesn't leave the form.
  await page.evaluate(() => void document.dispatchEvent(new Event('backbutton')))
  await button('grin').waitFor({ state: 'detached' })

  const modal = page.locator('ion-modal')
  await button('Tag Friends').click()
  await modal.getByText('Marco Bellini').click()
  await modal.getByText('Priya Raman').click()
  await modal.getByText('Done').click()
  await modal.waitFor({ state: 'detached' })
  await page.getByLabel('Who can view this feed?').click()
  await modal.getByText('Riverside Runners').click()
  await modal.getByText('Done').click()
  await modal.waitFor({ state: 'detached' })

  const chooser = page.waitForEvent('filechooser')
  await button('Select From Gallery').click()
  await (await chooser).setFiles({ name: 'run.jpg', mimeType: 'image/jpeg', buffer: picture })
  await page.locator('.preview img').waitFor()

  site.next('feed/post', 'refuse')
  await button('Post').click()
  await button('OK').click()
  expect(await text.inputValue()).toBe('Hello Ana Prado :grin:')
  await button('Marco Bellini').waitFor()
  await go('#/app/newsfeed', () => button('Post').click())

  const content = 'Hello [x=user@2]Ana Prado[/x] :grin:'
  const [refused, posted] = site.asked('feed/post')
  expect(posted).toEqual({
    sSubjectType: 'activity',
    iSubjectId: 1,
    sContent: content,
    body_html: content,
    friendValues: [3, 4],
    SPRI_GE: [],
    SPRI_FL: [5],
    SPRI_NE: [],
    SPRI_GR: [],
    SPRI_FR: [],
    aAttachment: { photo_id: expect.any(Number), type: 'photo' },
  })
  expect(refused).toEqual(posted)
  expect(path()).toBe('#/app/newsfeed')
  await page.getByRole('article').first().getByText('Hello').waitFor()
})

it('shows the first of the friends that match a search, even if the member has scrolled down before', async () => {
  const { page, site } = await openApp({ at: '#/app/feed/add/default', prepare: addManyFriends })
  await page.setViewportSize({ width: 390, height: 400 })
  await page.getByRole('button', { name: 'Tag Friends' }).click()
  await page.getByText('Wilhelmina').scrollIntoViewIfNeeded()
  const search = page.getByLabel('Search friends')
  await search.fill('r')
  const { y, height } = (await search.boundingBox())!
  const firstMatch = page.locator('ion-modal').getByText('Ana Prado')
  await expect.poll(async () => (await firstMatch.boundingBox())!.y).toBeGreaterThan(y + height)
  // Without the accent, the site doesn't find him.
  await search.fill('tomas ol')
  await firstMatch.waitFor({ state: 'detached' })
  await page.locator('ion-modal').getByText('Tomás Oliveira').waitFor()
  await search.fill('nobody')
  await page.getByText('No friends found.').waitFor()
  expect(site.asked('friend/fetch').length).toBeLessThan(20)
})

function addManyFriends(site: Site) {
  for (let iUserId = 100; iUserId < 700; iUserId++) {
    site.members.push({ ...site.members[1]!, iUserId, sTitle: `Friend ${iUserId}` })
    relationsOf(site).friends.add(iUserId)
  }
}

it('edits a post, and sends back unchanged what the member has not edited', async () => {
  const text = 'With [x=user@2]Ana Prado[/x], "early" & cold :sun:\n#running'
  const { page, site, go } = await openApp({
    at: '#/app/newsfeed',
    prepare: site =>
      postsOf(site).unshift(
        makePost(301, 1, {
          sContent: toPostMarkup(text),
          aTagFriends: [{ id: 5, type: 'user', title: 'Tomás Oliveira' }],
          aCanView: [{ type: 'friendlist', id: 99, label: 'Old friends' }],
          aMap: { title: 'Café &amp; Co', lat: 37.1, lon: -8.7 },
        }),
      ),
  })
  const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true })
  const edit = async () => {
    await button('Actions').first().click()
    await go('#/app/feed/edit/301//0', () => button('Edit Feed').click())
  }

  // Without the list of emoticons, the app couldn't convert those in the post. So the form must not open yet.
  site.next('feed/emoticons', 'refuse')
  await edit()
  await button('OK').click()
  await button('Try again').click()
  const box = page.getByLabel("What's on your mind...")
  await box.waitFor()
  expect(await box.inputValue()).toBe('With Ana Prado, "early" & cold :sun:\n#running')
  await button(/Old friends/).waitFor()
  // The tagged friend stays selected, even if the list of friends doesn't contain them.
  await button('Tag Friends').click()
  await page.locator('ion-modal').getByText('Done').click()
  await page.locator('ion-modal').waitFor({ state: 'detached' })
  await go('#/app/newsfeed', () => button('Save').click())
  expect(site.asked('feed/edit_post')[0]).toMatchObject({
    iActionId: 301,
    etag: expect.anything(),
    sContent: text,
    body_html: text,
    friendValues: [5],
    SPRI_GE: [],
    SPRI_FL: [99],
    checkinValue: 'Café & Co',
    checkin_lat: 37.1,
    checkin_long: -8.7,
  })
})

it('writes a community post in the box above the feed, and keeps all of it if it is not sent', async () => {
  const { page, site } = await openApp({ at: '#/app/goal/community/1' })
  const button = (name: string) => page.getByRole('button', { name, exact: true })
  const posts = page.getByRole('article')
  await posts.first().waitFor()
  const text = page.getByLabel('Share an article, photo, or update')
  await text.click()
  await button('Send').click()
  await page.getByText('Please enter your message').waitFor()
  await button('OK').click()
  await page.locator('ion-alert').waitFor({ state: 'detached' })
  expect(site.asked('feed/post')).toEqual([])

  // The post waits for the preview of its link, which is still loading.
  await button('Attach Link').click()
  await page.locator('ion-alert input:focus').fill('example.com/plan')
  site.next('link/preview', 'slow')
  await page.keyboard.press('Enter')
  await page.locator('ion-alert').waitFor({ state: 'detached' })
  site.next('feed/post', 'lose')
  await button('Send').click()
  await button('OK').click()
  await page.locator('ion-alert').waitFor({ state: 'detached' })
  await button('Remove').waitFor()
  await text.fill('  My plan ')
  await button('Send').click()
  await posts.first().getByText('My plan').waitFor()

  expect(site.asked('link/preview')).toEqual([{ sLink: 'http://example.com/plan' }])
  expect(site.asked('feed/post')).toMatchObject([
    { sContent: '', aAttachment: { uri: 'http://example.com/plan', type: 'link' } },
    { sContent: 'My plan', sSubjectType: 'user', iSubjectId: '1', aAttachment: { type: 'link' } },
  ])
  expect(await text.inputValue()).toBe('')
  expect(await button('Send').count()).toBe(0)
  await page.locator('ion-content').hover()
  await page.mouse.wheel(0, 3000)
  // The last request isn't necessarily this one, because the feed also refreshes its first page after scrolling.
  const next = expect.objectContaining({ sItemType: 'community', iMaxId: '296' })
  await expect.poll(() => site.asked('feed/fetch')).toContainEqual(next)
})

it('keeps a community post in its box while it is being sent, and if the site refuses it', async () => {
  const { page, site } = await openApp({ at: '#/app/goal/community/1' })
  const button = (name: string) => page.getByRole('button', { name, exact: true })
  const text = page.getByLabel('Share an article, photo, or update')
  let refuse = () => {}
  const refusal = new Promise(done => (refuse = () => done({ error_code: 1 })))
  site.next('feed/post', { change: () => refusal })
  await text.fill('Hello')
  await button('Send').tap()
  await button('Send').waitFor({ state: 'detached' })
  expect(await text.inputValue()).toBe('Hello')
  refuse()
  await button('OK').tap()
  await button('Send').tap()
  await page.getByRole('article').getByText('Hello').waitFor()
  expect(await text.inputValue()).toBe('')
})

it('shows a new post in the profile, although the member had to scroll down to send it', async () => {
  const { page } = await openApp({ at: '#/app/user/1' })
  await page.getByLabel('Share an article, photo, or update').fill('So much to tell\n'.repeat(30))
  await page.getByRole('button', { name: 'Send' }).tap()
  const post = page.getByRole('article').filter({ hasText: 'So much to tell' })
  await expect.poll(async () => (await post.boundingBox())?.y).toBeGreaterThan(0)
})

it('lets the member read on while a post is being sent', async () => {
  const { page, site } = await openApp({ at: '#/app/user/1' })
  await page.getByLabel('Share an article, photo, or update').fill('Hello')
  site.next('feed/post', 'slow')
  await page.getByRole('button', { name: 'Send' }).tap()
  const olderPost = page.getByRole('article').filter({ hasText: 'Bought the shoes' })
  await olderPost.evaluate(post => post.scrollIntoView({ block: 'center' }))
  const place = await olderPost.boundingBox()
  await page.getByRole('article').getByText('Hello').waitFor({ state: 'attached' })
  await expect.poll(() => olderPost.boundingBox()).toEqual(place)
})

it('checks in at a place nearby, which shows on a map', async () => {
  const { page, site, go } = await openApp({ at: '#/app/newsfeed' })
  const button = (name: string) => page.getByRole('button', { name, exact: true })
  await page.context().grantPermissions(['geolocation'])
  await page.context().setGeolocation({ latitude: 37.08, longitude: -8.72 })
  await page.getByRole('article').first().waitFor()
  site.next('feed/form_add', 'slow')
  await go('#/app/feed/add/location', () => page.getByRole('link', { name: 'Check-in' }).click())
  const search = page.getByLabel('Search your location')
  await page.getByText('Riverside Park', { exact: true }).waitFor()
  await search.pressSequentially('café')
  await page.getByText('Riverside Park').first().waitFor({ state: 'detached' })
  await page.getByText('Café Aurora', { exact: true }).click()

  // A tap on the place opens the list of places again, where it can be removed.
  await button('Café Aurora').click()
  await page.getByText('Riverside Park', { exact: true }).waitFor()
  await button('Remove').click()
  await page.getByLabel("What's on your mind...").fill('Warm at last')
  const reopen = async (name: string) => {
    await go('#/app/friends')
    await go('#/app/newsfeed')
    await go('#/app/feed/add/location', () => page.getByRole('link', { name }).click())
  }
  // "Write" leads back to the unfinished post, too. Without a place, only "Check-in" asks for one again.
  const getPlaceRequests = () => site.calls.filter(({ api }) => api.startsWith('maps/'))
  const { length } = getPlaceRequests()
  await reopen('Write')
  await page.getByText('Everyone', { exact: true }).waitFor()
  expect(getPlaceRequests()).toHaveLength(length)
  await reopen('Check-in')
  await page.getByText('Café Aurora', { exact: true }).click()
  await button('Café Aurora').waitFor()
  // It already has a place, so "Check-in" doesn't ask for another one.
  for (const name of ['Write', 'Check-in']) await reopen(name)
  await go('#/app/newsfeed', () => button('Post').click())
  await page.getByRole('article').first().locator('figure').getByText('Café Aurora').waitFor()
  expect(site.asked('feed/post')).toMatchObject([
    { checkinValue: 'Café Aurora', checkin_lat: expect.any(Number), checkin_long: expect.any(Number) },
  ])
  expect(getPlaceRequests()[0]).toMatchObject({
    token: '',
    data: { location: '37.08,-8.72', radius: '2000', sensor: 'true' },
  })
})
