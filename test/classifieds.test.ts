import { expect, it } from 'vitest'
import { openApp } from './app.ts'

it('posts a listing at the second try, and adds more photos to it right after that', async () => {
  const { page, site, go } = await openApp({ at: '#/app/classifieds' })
  const picture = { name: 'a.jpg', mimeType: 'image/jpeg', buffer: await page.screenshot({ type: 'jpeg' }) }
  const save = page.getByRole('button', { name: 'Save' })
  const pick = async (files: object[]) => {
    await page.getByRole('button', { name: 'Add Photos' }).tap()
    const chooser = page.waitForEvent('filechooser')
    await page.getByRole('button', { name: 'Select From Gallery' }).tap()
    await (await chooser).setFiles(files as [])
  }
  const remove = page.getByRole('button', { name: 'Remove photo' })
  const close = () => page.getByRole('button', { name: 'OK' }).tap()

  await go('#/app/classifieds/add', () => page.getByRole('link', { name: 'Add' }).tap())
  await page.getByLabel('Title').fill('Kettle & cups')
  await page.getByLabel('Description').fill('Warm.')
  await page.getByLabel('Price in Euro').fill('')
  await save.tap()
  await page.getByText("Price is required and can't be empty").first().waitFor()
  await close()
  await page.getByLabel('Price in Euro').fill('0')
  await pick([picture])
  await remove.waitFor()
  site.next('classified/create', 'refuse')
  await save.tap()
  await page.getByText('The site refused this.').waitFor()
  await close()
  expect(await page.getByLabel('Title').inputValue()).toBe('Kettle & cups')
  await save.tap()
  await page.getByText('Would you like to add some photos to it?').waitFor()
  const [refused, sent] = site.asked('classified/create')
  expect(sent).toEqual(refused)
  expect(sent).toMatchObject({ sTitle: 'Kettle & cups', iCategoryId: '1', custom_12: '0', sViewPrivacy: 'everyone' })

  await go(/^#\/app\/classified\/\d+\/add-photos$/, () => page.getByRole('button', { name: 'Add Photos' }).tap())
  expect(await save.isDisabled()).toBe(true)
  site.next('classified/upload', 'refuse')
  await pick([picture, { ...picture, name: 'b.jpg' }])
  await page.getByText('The site refused this.').waitFor()
  await close()
  await page.getByLabel('Not uploaded').waitFor()
  await remove.nth(1).tap()
  await expect.poll(() => remove.count()).toBe(1)
  expect(site.asked('classified/photo_delete')).toHaveLength(1)
  await go(/^#\/app\/classified\/\d+$/, () => save.tap())
  expect(site.asked('classified/upload')).toHaveLength(3)

  // The member adds two more from the list of photos. "Save" leads back to the listing, and not to a second visit to it.
  await go(/photos$/, () => page.getByRole('link', { name: '2 Photos' }).tap())
  await go(/add-photos$/, () => page.getByRole('link', { name: 'Add' }).tap())
  await pick([picture, { ...picture, name: 'c.jpg' }])
  await remove.nth(1).waitFor()
  await go(/^#\/app\/classified\/\d+$/, () => save.tap())
  await page.getByRole('link', { name: '4 Photos' }).waitFor()
  // They don't fit side by side, so the member scrolls to the last one.
  const lastPhoto = page.getByRole('link', { name: 'Photo', exact: true }).last()
  expect(await lastPhoto.boundingBox()).toMatchObject({ width: 96 })
  await go('#/app/classifieds', () => page.getByRole('button', { name: 'Back' }).tap())
  await page.getByText('Kettle & cups').waitFor()
})

it("searches by the site's custom fields, and closes, edits and deletes a listing", async () => {
  const { page, site, go } = await openApp({
    at: '#/app/classifieds',
    prepare: site => site.next('classified/form_search', 'lose'),
  })
  // The options of the search failed to load with the screen. They load when the panel opens.
  await page.getByRole('button', { name: 'Search' }).tap()
  await page.getByLabel('Max').fill('20')
  await page.getByLabel('Location').first().fill('foz')
  await page.getByRole('button', { name: 'Search' }).last().tap()
  const row = page.getByRole('listitem')
  await expect.poll(() => row.count()).toBe(1)
  const query = { sView: 'all', iPage: '1', iAmountOfClassified: '10', iCategory: '0', sOrderBy: 'most_recent' }
  expect(site.asked('classified/fetch')).toContainEqual({ ...query, price_to: '20', near: 'foz' })

  await go('#/app/classifieds/my', () => page.getByRole('tab', { name: 'My Listings' }).tap())
  const lamp = row.filter({ hasText: 'Reading lamp' })
  const choose = async (name: string) => {
    await page.getByRole('button', { name: 'Actions' }).first().tap()
    await page.getByRole('button', { name, exact: true }).tap()
  }
  await choose('Close Listing')
  await lamp.getByLabel('Closed').waitFor()

  await go('#/app/classified/1202/edit', () => choose('Edit Listing'))
  const photos = page.getByRole('button', { name: 'Main Photo' })
  await photos.last().tap()
  expect(await photos.last().getAttribute('aria-pressed')).toBe('true')
  await page.getByRole('button', { name: 'Remove photo' }).last().tap()
  await page.getByRole('button', { name: 'OK' }).tap()
  await expect.poll(() => photos.count()).toBe(1)
  await go('#/app/classifieds/my', () => page.getByRole('button', { name: 'Save' }).tap())
  expect(site.asked('classified/photo_delete')).toEqual([{ iPhotoId: 12_021, iListingId: '1202' }])
  expect(site.asked('classified/update')).toMatchObject([{ iMainPhotoId: 12_020, custom_12: 18.5, custom_13: 'Foz' }])

  await go('#/app/classified/1202', () => lamp.getByRole('link').first().tap())
  await choose('Delete Listing')
  await go('#/app/classifieds/my', () => page.getByRole('button', { name: 'OK' }).tap())
  await row.first().waitFor()
  expect(await lamp.count()).toBe(0)
})
