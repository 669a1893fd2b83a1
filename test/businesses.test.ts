import type { Page } from 'playwright-core'
import { expect, it } from 'vitest'
import { openApp } from './app.ts'

const createTap = (page: Page) => (name: string) => page.getByRole('button', { name, exact: true }).last().tap()

it('finds a business near a place, joins and unfollows it, and writes to its owner', async () => {
  const { page, site, go } = await openApp({ at: '#/app/vtbusinesspages' })
  const tap = createTap(page)
  await tap('Search')
  await page.getByRole('textbox', { name: 'Location' }).tap()
  await page.getByPlaceholder('Search your location').fill('porto')
  await page.getByRole('button', { name: '2 Harbour Street' }).tap()
  await page.locator('ion-modal').waitFor({ state: 'detached' })
  await page.getByLabel('Radius').fill('10')
  await tap('Search')
  const query = {
    iLimit: '10',
    iPage: '1',
    sView: 'all',
    sSearch: '',
    iCategoryId: '0',
    sStatusClaimed: 'all',
    sOrder: 'business.business_id',
  }
  const [address, lat, long] = ['2 Harbour Street, Porto, Portugal', expect.stringMatching(/^37\.08/), '-8.7267']
  await expect
    .poll(() => site.asked('vtbusinesspages/fetch').filter(({ iPage }) => iPage === '1'))
    .toEqual([
      query,
      {
        ...query,
        sWithin: '10',
        sLocationAddress: address,
        sLat: lat,
        sLong: long,
        aLocation: { address, lat, long },
      },
    ])

  // One of the founders has left the site.
  const aFounders = [{ id: 99, title: '' }, { title: 'Old Mr Lopes' }]
  site.next('vtbusinesspages/detail', { change: reply => ({ ...(reply as object), aFounders }) })
  await go('#/app/vtbusinesspages/business/71', () => page.getByText('Still Water Yoga').tap())
  await page.getByRole('link', { name: '13 Members' }).waitFor()
  expect((await page.getByRole('paragraph').filter({ hasText: 'Lopes' }).textContent())?.trim()).toBe('Old Mr Lopes')
  await tap('Join')
  await tap('OK')
  await page.getByText('You are a member now.').waitFor()
  await page.getByRole('link', { name: '14 Members' }).waitFor()
  await page.getByRole('button', { name: 'Leave' }).waitFor()
  expect(site.asked('vtbusinesspages/join')).toEqual([{ iBusinessId: 71 }])

  await go('#/app/vtbusinesspages/business/71/followers', () => page.getByRole('tab', { name: 'Followers' }).tap())
  await page.getByRole('heading', { name: 'Followers 3' }).waitFor()
  await tap('Actions')
  await tap('Unfollow Business')
  await page.getByRole('heading', { name: 'Followers 2' }).waitFor()
  await expect.poll(() => page.getByRole('listitem').filter({ hasText: 'Joana Reis' }).count()).toBe(0)

  await tap('Actions')
  await go(/^#\/app\/messages\/add\/vtbusinesspages\/71\/2\//, () => tap('Message Owner'))
  await page.getByText('Ana Prado').waitFor()
})

it('creates a business page, and changes its cover photos, one of which must be uploaded twice', async () => {
  const { page, site, go } = await openApp({ at: '#/app/vtbusinesspages' })
  const tap = createTap(page)
  const picture = await page.screenshot({ type: 'jpeg' })
  const pick = async (...names: string[]) => {
    await tap('Add Photos')
    const chooser = page.waitForEvent('filechooser')
    await tap('Select From Gallery')
    await (await chooser).setFiles(names.map(name => ({ name, mimeType: 'image/jpeg', buffer: picture })))
  }
  await go('#/app/vtbusinesspages/add', () => page.getByRole('link', { name: 'Add' }).tap())
  await page.getByRole('radio', { name: 'Corner shop & café' }).check()
  await go('#/app/vtbusinesspages/add/personal/2', () => tap('Next'))
  await page.getByLabel('Business Name').fill('Soup & bread')
  await page.getByLabel('Short Description').fill('Both are hot.')
  // After a visit to another screen, the "Add" button returns to the unfinished form, not to the choice of a package.
  await go('#/app/vtbusinesspages/my')
  await go('#/app/vtbusinesspages')
  await go('#/app/vtbusinesspages/add/personal/2', () => page.getByRole('link', { name: 'Add' }).tap())
  await page.getByLabel('Email').fill('soup@example.com')
  await pick('logo.jpg')
  await page.getByRole('button', { name: 'Remove photo' }).waitFor()
  await go('#/app/vtbusinesspages', () => tap('Save'))
  expect(site.asked('vtbusinesspages/add')).toMatchObject([
    { sTitle: 'Soup & bread', iPackageId: '2', sProfilePhoto: expect.stringMatching(/^data:image\/jpeg;base64,/) },
  ])
  await page.getByText('Soup & bread').waitFor()

  await go('#/app/vtbusinesspages/my')
  await page.getByRole('listitem').filter({ hasText: 'Workshop' }).getByRole('button', { name: 'Actions' }).tap()
  await go('#/app/vtbusinesspages/edit/72/cover', () => tap('Update Cover Photo'))
  await page.getByRole('button', { name: 'Remove photo' }).first().tap()
  await pick('a.jpg', 'b.jpg')
  await page.getByRole('button', { name: 'Remove photo' }).nth(2).waitFor()
  // The first upload succeeds, and the second is refused.
  site.next('vtbusinesspages/upload_cover', { change: reply => reply })
  site.next('vtbusinesspages/upload_cover', 'refuse')
  await tap('Save')
  await page.getByText('The site refused this.').waitFor()
  await tap('OK')
  await go('#/app/vtbusinesspages/my', () => tap('Save'))
  const sent = site.calls.filter(({ api }) => /_cover$/.test(api)).map(({ api, files }) => files[0]?.name ?? api)
  const [, first, second] = sent
  expect(sent).toEqual(['vtbusinesspages/delete_cover', first, second, second])
  await go('#/app/vtbusinesspages/edit/72/cover')
  await expect.poll(() => page.getByRole('button', { name: 'Remove photo' }).count()).toBe(3)
})

it('keeps a closed business page in the list of published ones, so that it can be opened again', async () => {
  const { page } = await openApp({ at: '#/app/vtbusinesspages/my' })
  const tap = createTap(page)
  await tap('Search')
  await page.getByLabel('Status').selectOption('Published')
  await tap('Search')
  await page.getByText('Rooftop Gym').waitFor({ state: 'detached' })
  for (const [action, state] of [
    ['Close Business', 'Closed'],
    ['Open Business', 'Published'],
  ] as const) {
    await tap('Actions')
    await tap(action)
    await tap('OK')
    await page.getByRole('listitem').getByText(state, { exact: true }).waitFor()
  }
})
