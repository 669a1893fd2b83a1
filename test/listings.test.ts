import type { Page } from 'playwright-core'
import dayjs from 'dayjs'
import { expect, it } from 'vitest'
import { openApp } from './app.ts'

const createTap = (page: Page) => (name: string) => page.getByRole('button', { name, exact: true }).tap()

const findCard = (page: Page, name: string) => page.getByRole('listitem').filter({ hasText: name })

it('searches for listings near a place, and posts, closes, edits and deletes one with an end date', async () => {
  const { page, site, go } = await openApp({
    at: '#/app/listings',
    // The sellers have left the site.
    prepare: site =>
      site.next('vtlisting/fetch', { change: rows => (rows as object[]).map(row => ({ ...row, sFullName: '' })) }),
  })
  const tap = createTap(page)
  await page.getByText('Touring bike, steel & forgiving').waitFor()
  expect(await page.getByText('by', { exact: true }).count()).toBe(0)
  await page.getByRole('button', { name: 'Search' }).tap()
  await page.getByPlaceholder('Location').tap()
  await page.getByPlaceholder('Search your location').fill('Porto')
  expect(await page.getByText('No locations found.').count()).toBe(0)
  await page.getByRole('button', { name: /2 Harbour Street/ }).tap()
  await page.locator('ion-modal').waitFor({ state: 'detached' })
  await page.getByRole('button', { name: 'Search' }).last().tap()
  const query = { sView: 'all', iPage: '1', sSearch: '', iCategoryId: '0', iLimit: '20', sOrder: 'most_recent' }
  await expect
    .poll(() => site.asked('vtlisting/fetch').filter(({ iPage }) => iPage === '1'))
    .toEqual([
      query,
      { ...query, sLocation: '2 Harbour Street, Porto, Portugal', sLat: expect.any(String), sLong: '-8.7267' },
    ])

  await go('#/app/listings/my', () => page.getByRole('tab', { name: 'My Listings' }).tap())
  await go('#/app/listings/add', () => page.getByRole('link', { name: 'Add' }).tap())
  for (const label of ['Title', 'Short Description', 'Description', 'About Us'])
    await page.getByLabel(label, { exact: true }).fill('Soup & bread')
  await page.getByLabel('Price').fill('0')
  await page.getByText('End this listing on a specific date').tap()
  await tap('Save')
  await page.getByText('Please pick an end that is still to come.').first().waitFor()
  await tap('OK')
  await page.getByRole('button', { name: 'Date' }).tap()
  await page.getByRole('button', { name: 'Next month' }).tap()
  await page.getByRole('button', { name: dayjs().add(1, 'month').format('MMMM 15') }).tap()
  await tap('OK')
  await go('#/app/listings/my', () => tap('Save'))
  expect(site.asked('vtlisting/add')).toMatchObject([{ sTitle: 'Soup & bread', sPrice: 0, bIsEnd: '1' }])

  const card = findCard(page, 'Soup & bread')
  const choose = async (entry: string) => {
    await card.getByRole('button', { name: 'Actions' }).tap()
    await tap(entry)
  }
  await choose('Close Listing')
  await card.getByText('Closed').waitFor()
  await page.locator('ion-action-sheet').waitFor({ state: 'detached' })
  await choose('Edit Listing')
  await page.getByLabel('Title').fill('Bread & soup')
  await go('#/app/listings/my', () => tap('Save'))
  const changed = findCard(page, 'Bread & soup')
  await changed.getByRole('button', { name: 'Actions' }).tap()
  await tap('Delete Listing')
  await tap('OK')
  await changed.waitFor({ state: 'detached' })
})

it('changes the photos of a listing after a failed upload, and transfers the listing to another member', async () => {
  const { page, site, go } = await openApp({ at: '#/app/listings/my' })
  const tap = createTap(page)
  const picture = await page.screenshot({ type: 'jpeg' })
  const card = findCard(page, 'Running shoes')
  const choose = async (entry: string, screen: string) => {
    await card.getByRole('button', { name: 'Actions' }).tap()
    await go(`#/app/vtlistings_listing/802/${screen}`, () => tap(entry))
  }
  const tiles = page.getByRole('button', { name: 'Remove photo' })
  await choose('Add Photos', 'add_photo')
  await page.getByRole('heading', { name: 'Running shoes, worn twice' }).waitFor()
  await tiles.first().tap()
  await tap('Add Photos')
  const chooser = page.waitForEvent('filechooser')
  await tap('Select From Gallery')
  await (await chooser).setFiles(['a.jpg', 'b.jpg'].map(name => ({ name, mimeType: 'image/jpeg', buffer: picture })))
  await tiles.nth(3).waitFor()

  site.next('photo/upload', 'refuse')
  await tap('Save')
  await page.getByText('The site refused this.').waitFor()
  await tap('OK')
  await go('#/app/listings/my', () => tap('Save'))
  const changes = site.calls.filter(({ api }) => ['photo/delete_photos', 'photo/upload'].includes(api))
  expect(changes.map(({ api }) => api)).toEqual(['photo/delete_photos', ...Array(3).fill('photo/upload')])
  const [first, second, again] = changes.slice(1).map(({ files }) => files[0]!.name)
  expect(second).not.toBe(first)
  expect(again).toBe(first)
  expect(changes[0]!.data).toEqual({ iPhotoIds: [expect.any(Number)], sItemType: 'vtlistings_photo' })
  const type = 'vtlistings_listing'
  expect(changes[1]!.data).toMatchObject({ iParentId: '802', parent_id: '802', sParentType: type, parent_type: type })
  await choose('Add Photos', 'add_photo')
  await expect.poll(() => tiles.count()).toBe(4)
  await go('#/app/listings/my', () => tap('Cancel'))

  await choose('Transfer Owner', 'transfer')
  await tap('Submit')
  await page.getByText('Please choose a member').waitFor()
  await tap('OK')
  await page.getByPlaceholder('Select member').fill('bellini ')
  await tap('Marco Bellini')
  await go('#/app/listings/my', () => tap('Submit'))
  expect(site.asked('vtlisting/transfer_owner')).toEqual([{ iListingId: '802', iUserId: 3 }])
  await page.getByText('Twelve books about beginning').waitFor()
  await expect.poll(() => card.count()).toBe(0)
})

it('browses the photos of a listing, and still shows the same one after the member comes back', async () => {
  const { page, site, go } = await openApp({ at: '#/app/listings' })
  await go('#/app/vtlistings_listing/801', () => page.getByText('Rua das Flores 48, Porto').tap())
  const getPicture = () =>
    page.locator('.slides').evaluate(slides => {
      const { left, top, width, height } = slides.getBoundingClientRect()
      const [picture] = document.elementsFromPoint(left + width / 2, top + height / 2)
      return (picture as HTMLImageElement).currentSrc
    })
  const turn = async () => {
    const last = await getPicture()
    await page.getByRole('button', { name: 'Next' }).tap()
    await expect.poll(getPicture).not.toBe(last)
    await page.waitForFunction(() => !document.querySelector('.slides')!.getAnimations({ subtree: true }).length)
    return getPicture()
  }
  await expect.poll(getPicture).toMatch(/^blob:/)
  const first = await getPicture()
  const second = await turn()
  // The Tab key doesn't lead to the other photos. The browser would scroll to them, and "Next" would show the same one.
  await page.getByRole('button', { name: 'Actions' }).focus()
  for (let i = 0; i < 3; i++) await page.keyboard.press('Tab')
  expect(await getPicture()).toBe(second)
  await go('#/app/vtlistings_listing/801/aboutus', () => page.getByRole('tab', { name: 'About Us' }).tap())
  await go('#/app/vtlistings_listing/801', () => page.getByRole('button', { name: 'Back' }).tap())
  await expect.poll(getPicture).toBe(second)
  // After the last photo comes the first one again.
  let turns = 0
  while ((await turn()) !== first) expect(++turns).toBeLessThan(9)

  // The member has selected the photos. When no photo is left, the videos show instead.
  const tap = createTap(page)
  await tap('Photos')
  site.next('vtlisting/detail', { change: reply => ({ ...(reply as object), aPhoto: [] }) })
  await page.getByRole('button', { name: 'Actions' }).tap()
  await page.getByRole('dialog').getByRole('button', { name: 'Like' }).tap()
  await page.getByRole('link', { name: 'Play video' }).first().waitFor()
})
