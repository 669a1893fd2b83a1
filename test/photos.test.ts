import { expect, it } from 'vitest'
import { openApp } from './app.ts'
import { openHand } from './hand.ts'

it('opens a photo, swipes to its neighbour, zooms in, and closes the photo with a swipe down', async () => {
  const { page, site, path } = await openApp({ at: '#/app/photos' })
  const hand = await openHand(page)
  const tiles = page.locator('.tiles li')
  const viewer = page.locator('.viewer')
  const picture = viewer.locator('.swiper-slide-active img')
  const getWidth = async () => (await picture.boundingBox())!.width
  // Opens the third most popular photo, which has another position in the list of all photos.
  await page.getByRole('button', { name: 'Search' }).click()
  await page.getByLabel('List By').selectOption('Most Popular')
  await expect.poll(() => site.asked('photo/fetch_photo').at(-1)?.sOrder).toBe('popular')
  await tiles.nth(2).getByRole('button').click()
  const opened = { sItemType: 'album_photo', sParentType: 'all_photos', iParentId: '-1', iLimit: '10', iNextPage: '1' }
  await expect
    .poll(() => site.asked('photo/slider'))
    .toMatchObject([
      { ...opened, sAction: 'next' },
      { ...opened, sAction: 'prev' },
    ])
  await viewer.getByRole('button', { name: 'Share' }).waitFor()
  const first = await picture.getAttribute('src')
  await hand.drag(300, 400, -210, 10)
  await expect.poll(() => picture.getAttribute('src')).not.toBe(first)
  // A swipe may also begin below the photo, beside the buttons.
  const { y } = (await viewer.getByText(/ ago$/).boundingBox())!
  await hand.drag(90, y, 210, 10)
  await expect.poll(() => picture.getAttribute('src')).toBe(first)
  await expect.poll(async () => (await picture.boundingBox())!.x).toBeGreaterThan(-100)

  await hand.put(0, 180, 400)
  await hand.put(1, 210, 400)
  await hand.move(0, -100, -100)
  await hand.move(1, 100, 100)
  await hand.lift()
  await expect.poll(getWidth).toBeGreaterThan(700)
  await hand.drag(300, 300, -210, 200)
  // Two taps right after a swipe zoom out. The end of the swipe must not count as the first of two taps.
  await Promise.all([page.touchscreen.tap(195, 400), page.touchscreen.tap(195, 400)])
  expect(await viewer.isVisible()).toBe(true)
  await expect.poll(getWidth).toBe(390)

  await hand.drag(195, 300, 5, 300)
  await viewer.waitFor({ state: 'detached' })
  expect(path()).toBe('#/app/photos')
})

it('says which photo the button "Next" has led to, also if the photos have no titles', async () => {
  const { page } = await openApp({ at: '#/app/classified/1201/photos' })
  await page.getByRole('button', { name: 'Photo' }).first().tap()
  for (const place of [2, 3]) {
    await page.getByRole('button', { name: 'Next' }).press('Enter')
    await page.getByRole('status').getByText(`Photo, ${place} of 5`).waitFor()
  }
})

it("closes only the topmost window with the browser's back button", async () => {
  const { page, path, go } = await openApp({ at: '#/app/goals' })
  // Loads all packages, which happens at the first visit of another screen. After that, links navigate without delay.
  await go('#/app/albums')
  await go('#/app/photos')
  await page.locator('.tiles li button').first().click()
  await page.getByRole('button', { name: 'Comments' }).click()
  const comment = page.getByPlaceholder('Add a comment...')
  await comment.waitFor()
  await page.goBack()
  await comment.waitFor({ state: 'detached' })
  await page.locator('.viewer').waitFor()
  await page.goBack()
  await page.locator('.viewer').waitFor({ state: 'detached' })
  expect(path()).toBe('#/app/photos')
  // Albums and photos are tabs of one screen, so they count as one step back.
  await go('#/app/goals', () => page.goBack())
})

it.each(['backbutton', 'Escape'])(
  'closes a window that is still loading, not the one behind it, with %s',
  async key => {
    const { page } = await openApp({ at: '#/app/photos' })
    const press = () =>
      key === 'Escape'
        ? page.keyboard.press(key)
        : page.evaluate(key => void document.dispatchEvent(new Event(key)), key)
    const viewer = page.locator('.viewer')
    const file = '**/comment-popup*.js'
    let arrive = () => {}
    const arrives = new Promise<void>(done => (arrive = done))
    await page.route(file, route => arrives.then(() => route.continue()))
    await page.locator('.tiles li button').first().tap()
    const [request] = await Promise.all([
      page.waitForRequest(/comment-popup.*js/),
      page.getByRole('button', { name: 'Comments' }).tap(),
    ])
    await press()
    arrive()
    await request.response()
    await page.waitForTimeout(500)
    expect(await page.getByRole('dialog').count()).toBe(1)
    expect(await viewer.count()).toBe(1)
    await press()
    await viewer.waitFor({ state: 'detached' })
  },
)

it('opens the photo that the address names, not the first one of its album', async () => {
  const { page } = await openApp({ at: '#/app/classified_photo/890' })
  await page.getByText('Seven o’clock').waitFor()
  expect(await page.locator('.swiper-slide-active img').getAttribute('alt')).toBe('Seven o’clock')
})

it('edits a photo, and removes a deleted one from the grid', async () => {
  const { page, site, go } = await openApp({ at: '#/app/album_photo/885' })
  const hand = await openHand(page)
  await go('#/app/album/62/album')
  const tiles = page.locator('.tiles li')
  const viewer = page.locator('.viewer')
  const choose = async (entry: string) => {
    await viewer.getByRole('button', { name: 'Actions' }).tap()
    await page.getByRole('button', { name: entry }).tap()
  }
  await tiles.nth(1).getByRole('button').tap()
  await choose('Edit Photo')
  await page.getByLabel('Title').fill(' ')
  await page.getByRole('button', { name: 'Save' }).tap()
  await page.getByText('Please provide title for this photo').waitFor()
  await page.getByRole('button', { name: 'OK' }).tap()
  await page.getByLabel('Title').fill('Wind & waves')
  await page.getByLabel('Description').fill('Salt & sand')
  // The form is still open after the member has visited another screen.
  await go('#/app/friends')
  await go('#/app/album/62/album', () => page.goBack())
  await page.getByRole('button', { name: 'Save' }).tap()
  await viewer.getByRole('heading', { name: 'Wind & waves' }).waitFor()
  await viewer.getByRole('img', { name: 'Wind & waves' }).waitFor()
  const { iPhotoId } = site.asked('photo/edit')[0]!
  await choose('Edit Photo')
  expect(await page.getByLabel('Description').inputValue()).toBe('Salt & sand')
  await page.getByRole('button', { name: 'Cancel' }).tap()

  await choose('Delete Photo')
  await page.getByRole('button', { name: 'OK' }).tap()
  await viewer.waitFor({ state: 'detached' })
  expect(site.asked('photo/delete')).toEqual([{ iPhotoId, iItemId: iPhotoId, sItemType: 'album_photo' }])
  await expect.poll(() => tiles.count()).toBe(22)

  // The member swipes to the next photo before the site has confirmed the deletion. The deleted one disappears, too.
  await tiles.nth(1).getByRole('button').tap()
  const getAll = () => viewer.locator('.swiper-slide img').evaluateAll(all => all.map(({ src }: any) => src))
  await expect.poll(async () => (await getAll()).length).toBe(3)
  const [before, , after] = await getAll()
  site.next('photo/delete', 'slow')
  await choose('Delete Photo')
  await page.getByRole('button', { name: 'OK' }).tap()
  await hand.drag(300, 400, -210, 10)
  await expect.poll(async () => (await getAll()).slice(0, 2)).toEqual([before, after])

  // "Back" doesn't lead to the screen of the photo that was deleted first.
  await page.goBack()
  await viewer.waitFor({ state: 'detached' })
  await go('#/app/goals', () => page.goBack())
})

it('creates an album, announces it in the feed once all photos are uploaded, and edits it', async () => {
  const { page, site, go } = await openApp({ at: '#/app/albums/my' })
  const picture = await page.screenshot({ type: 'jpeg' })
  const tap = (name: string) => page.getByRole('button', { name, exact: true }).first().tap()
  await go('#/app/albums/add', () => page.getByRole('link', { name: 'Add' }).tap())
  await page.getByLabel('Album Name').fill('Soup & bread')
  expect(await page.getByLabel('Category').locator(':checked').textContent()).toBe('All Categories')
  await tap('Add Photos')
  const chooser = page.waitForEvent('filechooser')
  await tap('Select From Gallery')
  await (await chooser).setFiles(['a.jpg', 'b.jpg'].map(name => ({ name, mimeType: 'image/jpeg', buffer: picture })))
  await page.getByRole('button', { name: 'Remove photo' }).nth(1).waitFor()

  // Without the id of the new album, no photo can be uploaded to it. So the first try fails.
  site.next('photo/albumcreate', { reply: {} })
  site.next('photo/upload', 'lose')
  for (let tries = 1; tries <= 2; tries++) {
    await tap('Save')
    await page.getByText('This may have arrived already').waitFor()
    await tap('OK')
  }
  expect(site.asked('photo/postfeed')).toEqual([])
  await go('#/app/albums/my', () => tap('Save'))
  expect([site.asked('photo/albumcreate').length, site.asked('photo/upload').length]).toEqual([2, 3])
  expect(site.asked('photo/postfeed')).toEqual([
    { iAlbumId: expect.any(Number), sPhotoIds: expect.stringMatching(/^\d+,\d+$/) },
  ])

  await go(/album\/\d+\/album$/, () => page.getByRole('link', { name: /Soup & bread/ }).tap())
  await tap('Actions')
  await go(/edit/, () => tap('Edit Album'))
  await tap('Remove photo')
  await go(/album\/\d+\/album$/, () => tap('Save'))
  await expect.poll(() => page.locator('.tiles li').count()).toBe(1)
  await go('#/app/newsfeed')
  const post = page.getByRole('article').first()
  await post.getByText('added 2 photos to album').waitFor()
  await post.getByRole('button', { name: 'Photo', exact: true }).nth(1).tap()
  await page.locator('.viewer').getByRole('button', { name: 'Actions' }).tap()
  await tap('Delete Photo')
  await tap('OK')
  await post.getByText('added 1 photo to album').waitFor()
})

it('reloads missing pictures as soon as the connection is back', async () => {
  const { page, go } = await openApp({ at: '#/app/settings' })
  const context = page.context()
  const lost: string[] = []
  await context.route(/\/picture\//, route => {
    lost.push(route.request().url())
    return route.abort()
  })
  await go('#/app/photos')
  // Waits until both requests for a picture have failed: that of the cache, and that of the `<img>` itself.
  await expect.poll(() => new Set(lost).size < lost.length).toBe(true)
  await page.locator('.tiles').getByRole('button').first().tap()
  await page.locator('.swiper-slide-active').getByText('This photo is not available.').waitFor()
  await context.setOffline(true)
  await context.unrouteAll()
  await context.setOffline(false)
  await page.locator('.swiper-slide-active img').waitFor()
  await page.locator('.tiles img:not(.waiting)').first().waitFor()
})
