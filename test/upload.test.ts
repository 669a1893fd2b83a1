import type { Page } from 'playwright-core'
import { expect, it } from 'vitest'
import { openApp } from './app.ts'
import { mockPhonePlugins } from './phone.ts'

it('cancels a stalled upload with its button or the back key, and keeps the picture', async () => {
  const { page, site, path } = await openApp()
  const chooser = page.waitForEvent('filechooser')
  await page.evaluate(() => void (location.hash = '#/app/user/edit-cover/1'))
  const picture = await page.screenshot({ type: 'jpeg' })
  await (await chooser).setFiles({ name: 'cover.jpg', mimeType: 'image/jpeg', buffer: picture })

  const never = new Promise(() => {})
  const cancels = [
    () => page.getByRole('dialog').getByRole('button', { name: 'Cancel' }).click(),
    () => page.evaluate(() => void document.dispatchEvent(new Event('backbutton'))),
  ]
  for (const [i, cancel] of cancels.entries()) {
    site.next('user/edit_cover', { reply: never })
    await page.getByRole('button', { name: 'Save' }).click()
    await page.getByText('please wait').waitFor()
    await expect.poll(() => site.asked('user/edit_cover')).toHaveLength(i + 1)
    await cancel()
    await page.getByText('please wait').waitFor({ state: 'detached' })
  }
  expect(await page.locator('ion-alert').count()).toBe(0)
  expect(path()).toBe('#/app/user/edit-cover/1')

  await page.getByRole('button', { name: 'Save' }).click()
  await page.getByText('Edited successfully').waitFor()
  expect(site.asked('user/edit_cover')).toHaveLength(3)
})

/** Creates a picture with a red upper half. Its lower half is blue in a JPEG, and transparent in a PNG. */
async function draw(page: Page, kind: 'jpeg' | 'png', width: number, height: number): Promise<Buffer> {
  const url = await page.evaluate(
    ([kind, width, height]) => {
      const canvas = Object.assign(document.createElement('canvas'), { width, height })
      const context = canvas.getContext('2d')!
      for (const [i, colour] of ['red', kind === 'png' ? 'transparent' : 'blue'].entries()) {
        context.fillStyle = colour
        context.fillRect(0, (i * height) / 2, width, height / 2)
      }
      return canvas.toDataURL(`image/${kind}`)
    },
    [kind, width, height] as const,
  )
  return Buffer.from(url.split(',')[1]!, 'base64')
}

/** Adds EXIF data to a JPEG which says that it has to be rotated to the right, as in photos taken in portrait format. */
function addRotation(jpeg: Buffer): Buffer {
  const note = Buffer.from(
    'ffe1 0022 457869660000 4d4d002a00000008 0001 0112000300000001 00060000 00000000'.replaceAll(' ', ''),
    'hex',
  )
  return Buffer.concat([jpeg.subarray(0, 2), note, jpeg.subarray(2)])
}

it('converts all picked photos to upright JPEGs of the size that the site accepts', async () => {
  const { page, site, go } = await openApp({ at: '#/app/albums/add' })
  const tap = (name: string) => page.getByRole('button', { name, exact: true }).first().tap()
  await page.getByLabel('Album Name').fill('Soup')
  const files = [
    addRotation(await draw(page, 'jpeg', 4000, 3000)),
    await draw(page, 'png', 300, 200),
    Buffer.from('HEIC?'),
  ]
  await tap('Add Photos')
  const chooser = page.waitForEvent('filechooser')
  await tap('Select From Gallery')
  await (await chooser).setFiles(files.map((buffer, i) => ({ name: `${i}`, mimeType: 'image/*', buffer })))
  await page.getByText('This photo can not be read').waitFor()
  await tap('OK')
  const first = site.uploads.length
  await go('#/app/goals', () => tap('Save'))

  const sent = site.uploads.slice(first).map(({ content }) => Buffer.from(content).toString('base64'))
  const seen = await page.evaluate(inspectPictures, sent)
  expect(seen).toEqual([
    { size: [960, 1280], corners: ['blue', 'red'] },
    { size: [300, 200], corners: ['white', 'red'] },
  ])
})

/** Returns the size of each picture without its EXIF rotation, and the colours of its lower left and upper right corners. */
const inspectPictures = (pictures: string[]) =>
  Promise.all(
    pictures.map(async picture => {
      const bytes = await (await fetch(`data:image/jpeg;base64,${picture}`)).blob()
      const stored = await createImageBitmap(bytes, { imageOrientation: 'none' })
      const { width, height } = stored
      const context = new OffscreenCanvas(width, height).getContext('2d')!
      context.drawImage(stored, 0, 0)
      const read = (x: number, y: number) => {
        const [red, green, blue] = context.getImageData(x, y, 1, 1).data
        return green! > 200 ? 'white' : red! > blue! ? 'red' : 'blue'
      }
      return { size: [width, height], corners: [read(9, height - 9), read(width - 9, 9)] }
    }),
  )

it.each([
  ['#/app/classifieds/add', ['Add Photos', 'Take Photo']],
  ['#/app/feed/add/default', ['Take Photo']],
  ['#/app/feed/add/camera', []],
])('adds a new photo to %s, even if the phone has ended the app while its camera was open', async (address, taps) => {
  const { page, go } = await openApp()
  await page.addInitScript(mockPhonePlugins)
  await page.reload()
  await go('#/app/goal/7/new')
  const offer = page.getByRole('button', { name: 'No thanks' })
  await offer.tap()
  await go(address)
  const text = page.getByRole('textbox').first()
  await text.fill('By the lake')
  for (const name of taps) await page.getByRole('button', { name }).tap()
  await expect.poll(() => page.evaluate(() => window.phoneCalls)).toContain('getPhoto')

  const result = { pluginId: 'Camera', methodName: 'getPhoto', success: true, data: { webPath: '/picture/lake.svg' } }
  await page.addInitScript(mockPhonePlugins, { appRestoredResult: result })
  await page.goto(new URL('/?again', page.url()).href)
  await page.waitForURL(({ hash }) => hash === address)
  await page.locator('img[src^="blob:"]').waitFor()
  expect(await text.inputValue()).toBe('By the lake')
  expect(await page.locator('ion-alert').count()).toBe(0)
  // Back leads to the same screen as before. This goal was new then, and isn't offered to be shared again.
  await page.evaluate(() => document.dispatchEvent(new Event('backbutton')))
  await go('#/app/goal/7/new', () => page.getByRole('button', { name: 'OK' }).tap())
  await page.waitForLoadState('networkidle')
  expect(await offer.count()).toBe(0)
})

it('keeps photos that were taken one after another, although the phone ends the app whenever its camera opens', async () => {
  const { page } = await openApp({ at: '#/app/albums/add' })
  const tap = (name: string) => page.getByRole('button', { name, exact: true }).tap()
  const result = { pluginId: 'Camera', methodName: 'getPhoto', success: true, data: { webPath: '/picture/lake.svg' } }
  await page.addInitScript(mockPhonePlugins, { appRestoredResult: result })
  await page.reload()
  await page.getByLabel('Album Name').fill('By the lake')
  for (let i = 0; i < 3; i++) {
    await tap('Add Photos')
    await tap('Take Photo')
    await expect.poll(() => page.evaluate(() => localStorage.getItem('photoFor'))).not.toBeNull()
    await page.goto(new URL('/?again', page.url()).href)
    await page.getByRole('button', { name: 'Remove photo' }).nth(i).waitFor()
  }
  const pictures = page.locator('img[src^="blob:"]')
  const countLoaded = () =>
    pictures.evaluateAll(all => all.filter(picture => (picture as HTMLImageElement).naturalWidth))
  await expect.poll(countLoaded).toHaveLength(3)
})

it('opens the photo library only once for two quick taps, because the first request would never get a photo', async () => {
  const { page, go } = await openApp()
  await page.addInitScript(mockPhonePlugins)
  await page.reload()
  await go('#/app/user/edit-info/1')
  await page.getByRole('button', { name: 'Profile photo' }).dblclick()
  await expect.poll(() => page.evaluate(() => window.phoneCalls)).toContain('getPhoto')
  expect(await page.evaluate(() => window.phoneCalls.filter(call => call === 'getPhoto').length)).toBe(1)
})
