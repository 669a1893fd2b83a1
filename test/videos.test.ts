import { readFile } from 'node:fs/promises'
import { expect, it } from 'vitest'
import { openApp } from './app.ts'

it('adds a video from a link and one from the phone, plays the second one, and deletes it', async () => {
  const { page, site, go, path } = await openApp({ at: '#/app/videos/my' })
  const save = page.getByRole('button', { name: 'Save' })
  const add = async (title: string) => {
    await go('#/app/videos/add', () => page.getByRole('link', { name: 'Add' }).click())
    await page.getByLabel('Video title').fill(title)
  }

  await add('Tea <b>')
  await page.getByRole('button', { name: 'Select Video URL' }).click()
  await page.locator('ion-alert input').fill('https://youtu.be/a1B2c3D4e_-')
  await page.getByRole('button', { name: 'OK' }).click()
  await page.locator('ion-alert').waitFor({ state: 'detached' })
  await go('#/app/videos/my', () => save.click())
  expect(site.asked('video/create')).toMatchObject([{ type: 1, sUrl: 'https://youtu.be/a1B2c3D4e_-', parent_id: 1 }])
  await page.getByRole('heading', { name: 'Tea <b>' }).waitFor()

  await add('Bread')
  const chooser = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: 'Upload Video' }).click()
  const buffer = await readFile('site/content/clip.mp4')
  await (await chooser).setFiles({ name: 'clip.mp4', mimeType: 'video/mp4', buffer })
  await go('#/app/videos/my', () => save.click())
  expect(site.calls.find(({ api }) => api === 'video/upload')!.files).toMatchObject([{ field: 'video' }])

  await go(/#\/app\/video\/\d+/, () => page.getByRole('link', { name: 'Bread' }).click())
  const player = page.locator('video')
  await player.evaluate((video: HTMLVideoElement) => video.play())
  await expect.poll(() => player.evaluate((video: HTMLVideoElement) => video.currentTime)).toBeGreaterThan(0.5)
  const isFull = () => page.evaluate(() => !!document.fullscreenElement)
  await player.evaluate(video => video.requestFullscreen())
  await expect.poll(isFull).toBe(true)
  await page.evaluate(() => void document.dispatchEvent(new Event('backbutton')))
  await expect.poll(isFull).toBe(false)

  await page.getByRole('button', { name: 'Actions' }).click()
  await page.getByRole('button', { name: 'Delete this video' }).click()
  await page.getByRole('button', { name: 'OK' }).click()
  await page.getByRole('heading', { name: 'Tea <b>' }).waitFor()
  expect(path()).toBe('#/app/videos/my')
  expect(await page.getByRole('heading', { name: 'Bread' }).count()).toBe(0)

  await go('#/app/newsfeed')
  await page.getByRole('link', { name: 'Tea <b>' }).waitFor()
})

it('rates a video only once, likes it, and dislikes it instead', async () => {
  const { page, site } = await openApp({ at: '#/app/video/701' })
  const rate = async () => {
    await page.getByRole('button', { name: 'Actions' }).click()
    await page.getByRole('button', { name: 'Rate this video' }).click()
  }
  await rate()
  const button = page.getByRole('button', { name: 'Rate', exact: true })
  await button.click()
  await page.getByRole('radio', { name: '4 stars' }).click()
  await button.click()
  await page.getByRole('img', { name: '2 of 5 stars' }).waitFor()
  expect(site.asked('video/rate')).toEqual([{ iItemId: 701, sItemType: 'video', iVideoId: 701, iRating: 4 }])
  await rate()
  await page.getByText('You already rated').waitFor()
  await page.getByRole('button', { name: 'OK' }).click()

  const liked = page.getByRole('button', { name: 'Like', exact: true, pressed: true })
  const disliked = page.getByRole('button', { name: 'Dislike 2', pressed: true })
  const lowerPart = { position: { x: 22, y: 35 } }
  await page.getByRole('button', { name: 'Like', exact: true }).click(lowerPart)
  await liked.waitFor()
  // The name of a member who dislikes the video is in the line below, and must not cover this link.
  await page.getByRole('link', { name: 'You', exact: true }).tap({ trial: true })
  await page.getByRole('button', { name: 'Dislike 1' }).click()
  await page.getByText('You and 1 other disliked this').waitFor()
  expect(await liked.count()).toBe(0)
  await disliked.click()
  await page.getByText('You and 1 other disliked this').waitFor({ state: 'detached' })
  await expect.poll(() => site.asked('like/removedislike').length).toBe(1)
})

it('plays a video at a tap after its file could not be loaded', async () => {
  const { page, go } = await openApp({ at: '#/app/videos' })
  const file = /\/upload\/\d+$/
  await page.route(file, route => route.abort())
  await go('#/app/video/701')
  await page.getByRole('button', { name: 'Try again' }).waitFor()
  await page.unroute(file)
  const player = page.locator('video')
  await player.tap()
  await expect.poll(() => player.evaluate((video: HTMLVideoElement) => video.currentTime)).toBeGreaterThan(0)
})
