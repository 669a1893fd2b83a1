import { expect, it } from 'vitest'
import { openApp } from './app.ts'

it('searches events, also by distance', async () => {
  const { page, site, go } = await openApp({
    prepare(site) {
      // The options of the search are lost at first. The search panel requests them again.
      site.next('event/form_search', 'lose')
      site.next('event/form_search', { reply: { categories: [{ id: 2, title: 'Learning' }], isAdvEvents: 1 } })
    },
  })
  await page.context().grantPermissions(['geolocation'])
  await page.context().setGeolocation({ latitude: 38.7, longitude: -9.1 })
  const asked = () => site.asked('event/get')
  await go('#/app/events')
  await page.getByText('Saturday long run').waitFor()
  expect(asked()[0]).toMatchObject({
    sView: 'upcoming',
    iLimit: '5',
    iPage: '1',
    sOrder: 'starttime',
    lat: '0',
    within: '0',
  })

  const tabs = page.getByRole('tablist', { name: 'Events' })
  await page.getByRole('button', { name: 'Search' }).tap()
  expect(await tabs.isVisible()).toBe(false)
  await page.getByLabel('Category').selectOption('Learning')
  await page.getByLabel('List By').selectOption('Distance')
  await page.getByRole('button', { name: 'Search' }).last().tap()
  await expect.poll(asked).toContainEqual({
    sView: 'upcoming',
    iPage: '1',
    sSearch: '',
    iCategoryId: '2',
    iLimit: '5',
    sOrder: 'distance',
    lat: '38.7',
    long: '-9.1',
    within: '20033',
  })

  await go('#/app/events/my', () => tabs.getByRole('tab', { name: 'My Events' }).tap())
  await page.getByRole('button', { name: 'Search' }).tap()
  expect(await tabs.isVisible()).toBe(true)
  expect(await page.getByLabel('Category').count()).toBe(0)
  expect(asked().find(({ sView }) => sView === 'my')).toEqual({
    sView: 'my',
    iPage: '1',
    sSearch: '',
    iCategoryId: '0',
    iLimit: '5',
    sOrder: 'starttime',
  })
})

it('creates an event, answers whether one attends, and edits the event', async () => {
  const { page, site, go } = await openApp({ at: '#/app/events' })
  const back = page.getByRole('button', { name: 'Back' })
  const answer = (name: string) => page.getByRole('radio', { name })
  await go('#/app/events/add', () => page.getByRole('link', { name: 'Add' }).tap())
  await page.getByLabel('Event Name').fill('Soup & bread')
  await go(/^#\/app\/event\/\d+$/, async () => {
    await page.getByRole('button', { name: 'Save' }).tap()
    await page.getByText('Your event was created.').waitFor()
  })

  site.next('event/addrsvp', 'refuse')
  await answer('Maybe').tap()
  await page.getByText('The site refused this.').waitFor()
  await page.getByRole('button', { name: 'OK' }).tap()
  expect(await answer('1 Attending').getAttribute('aria-checked')).toBe('true')
  site.next('event/addrsvp', 'slow')
  await answer('Not Attending').tap()
  expect(await answer('0 Not Attending').getAttribute('aria-checked')).toBe('true')
  await answer('1 Not Attending').waitFor()
  expect(site.asked('event/addrsvp').map(({ iRsvp }) => iRsvp)).toEqual([1, 0])

  const { iEventId } = site.asked('event/addrsvp')[0]!
  await page.getByRole('button', { name: 'Actions' }).tap()
  await go(`#/app/events/edit/${iEventId}`, () => page.getByRole('button', { name: 'Edit Event' }).tap())
  expect(await page.getByLabel('Category').locator(':checked').textContent()).toBe('All Categories')
  await page.getByLabel('Event Name').fill('Bread & soup')
  await go(`#/app/event/${iEventId}`, () => page.getByRole('button', { name: 'Save' }).tap())
  await page.getByRole('heading', { name: 'Bread & soup' }).waitFor()
  await go('#/app/events', () => back.tap())
  await page.getByText('Bread & soup').waitFor()
})

it("opens the event, not its author's profile, if a finger only touches the edge of the name", async () => {
  const { page, go } = await openApp({ at: '#/app/events' })
  const name = page.getByRole('link', { name: 'Ana Prado', exact: true }).first()
  await go('#/app/event/501', async () => {
    const { x, y } = (await name.boundingBox())!
    const session = await page.context().newCDPSession(page)
    const touchPoints = [{ x: x + 20, y: y - 5, radiusX: 12, radiusY: 12 }]
    await session.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints })
    await session.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
  })
  await go('#/app/events', () => page.getByRole('button', { name: 'Back' }).tap())
  await go('#/app/user/2', () => name.tap())
})

it("joins another member's event, and reloads the event only after that", async () => {
  const { page, site, go, path } = await openApp({ at: '#/app/event/501' })
  const choose = async (name: string) => {
    await page.getByRole('button', { name: 'Actions' }).first().tap()
    await page.getByRole('button', { name }).tap()
  }
  const open = (tab: string, address = '#/app/event/501') =>
    go(address, () => page.getByRole('tab', { name: tab }).tap())
  const attending = page.getByRole('radio', { name: /\d Attending/ })
  await open('Activity', '#/app/event/501/activity')
  await page.getByText('created a new event').waitFor()
  await open('Information')
  expect(await attending.isDisabled()).toBe(true)
  expect(site.asked('event/detail')).toHaveLength(1)

  await page.getByRole('button', { name: 'Join Event' }).tap()
  await page.getByText('You are a member of this event now.').waitFor()
  await expect.poll(() => attending.getAttribute('aria-checked')).toBe('true')
  await open('Activity', '#/app/event/501/activity')
  await open('Information')
  expect(site.asked('event/detail')).toHaveLength(2)

  await choose('Invite Guests')
  await page.getByRole('button', { name: 'Invite', exact: true }).tap()
  await page.getByText('Please select friend to invite.').waitFor()
  await page.getByRole('button', { name: 'OK' }).tap()
  await page.getByRole('checkbox', { name: 'Marco Bellini' }).check()
  await page.getByRole('checkbox', { name: 'Kofi Mensah' }).check()
  await page.getByRole('button', { name: 'Invite', exact: true }).tap()
  await page.getByText('Invited member(s) successfully.').waitFor()
  expect(site.asked('event/invite')).toEqual([{ iEventId: 501, sUserId: '3,7' }])
  expect(path()).toBe('#/app/event/501')
})

it('uploads photos of an event, repeats only the failed upload, and links to the event from the feed', async () => {
  const { page, site, go } = await openApp({ at: '#/app/event/502/photos' })
  const picture = await page.screenshot({ type: 'jpeg' })
  const save = page.getByRole('button', { name: 'Save' })
  await go('#/app/event/502/add_photos', () => page.getByRole('link', { name: 'Add Photos' }).tap())
  await save.tap()
  await page.getByText('Please add photo(s) to upload.').waitFor()
  await page.getByRole('button', { name: 'OK' }).tap()
  await page.getByRole('button', { name: 'Add Photos' }).tap()
  const chooser = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: 'Select From Gallery' }).tap()
  await (await chooser).setFiles(['a.jpg', 'b.jpg'].map(name => ({ name, mimeType: 'image/jpeg', buffer: picture })))
  await page.getByRole('button', { name: 'Remove photo' }).nth(1).waitFor()

  site.next('event/uploadPhotos', 'refuse')
  await save.tap()
  await page.getByText('The site refused this.').waitFor()
  await page.getByRole('button', { name: 'OK' }).tap()
  expect(site.asked('photo/postfeed')).toEqual([])
  await go('#/app/event/502/photos', () => save.tap())
  await expect.poll(() => page.getByRole('button', { name: 'Photo', exact: true }).count()).toBe(2)
  expect(site.asked('event/uploadPhotos')).toHaveLength(3)
  const [post, ...others] = site.asked('photo/postfeed')
  expect([post, others]).toEqual([{ sPhotoIds: expect.any(String), sParentType: 'event', iParentId: '502' }, []])
  // The post has the photos in the order of the form. The first one has the higher id, because it was uploaded last.
  const [first, second] = post!.sPhotoIds.split(',').map(Number)
  expect(first).toBeGreaterThan(second)

  await go('#/app/event/502/activity', () => page.getByRole('tab', { name: 'Activity' }).tap())
  await page.getByRole('article').first().getByText('added 2 photos in the event').waitFor()
  await go('#/app/event/501/activity')
  await go('#/app/event/501', () => page.getByRole('link', { name: /Saturday long run Parque/ }).tap())
})
