import type { Page } from 'playwright-core'
import { expect, it } from 'vitest'
import { openApp } from './app.ts'

const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).tap()

/** Waits for an alert with this text and presses "OK". */
const confirmAlert = (page: Page, text: string) =>
  page.locator('ion-alert', { hasText: text }).getByRole('button', { name: 'OK' }).tap()

async function addTask(page: Page, place: string, title: string, day: string) {
  await page.getByText(`Add ${place} task here...`).tap()
  await page.getByPlaceholder(`Add ${place} task here...`).fill(title)
  await press(page, 'Save Task')
  await page.getByLabel('Month', { exact: true }).pressSequentially(day)
  await press(page, 'Save Deadline')
}

it('creates a personal goal with a photo, and only once, although several requests fail', async () => {
  const { page, site, path, go } = await openApp({ at: '#/app/friends' })
  await press(page, 'Menu')
  await go('#/app/goal/add', () => page.getByText('Create New Goal').tap())
  await press(page, 'Personal Goal')
  await press(page, 'Career')

  await page.getByLabel('Goal', { exact: true }).fill('Teach <b>yoga</b>')
  await addTask(page, '1st', 'Book a room', '2/30/2024')
  await page.getByText('Please enter valid task deadline').waitFor()
  await page.getByLabel('Day', { exact: true }).fill('29')
  await press(page, 'Save Deadline')
  await addTask(page, '2nd', 'Print a poster', '03/05/2024')
  await page.getByText('Add 3rd task here...').tap()
  await page.getByPlaceholder('Add 3rd task here...').fill('Sing')

  await press(page, 'Add Photos')
  const chooser = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: 'Select From Gallery' }).tap()
  const picture = await page.screenshot({ type: 'jpeg' })
  await (await chooser).setFiles({ name: 'yoga.jpg', mimeType: 'image/jpeg', buffer: picture })
  await page.getByRole('button', { name: 'Remove photo' }).waitFor()

  const create = 'goal/goalPersonalCreate'
  const upload = 'goal/goalPersonalUpload'
  site.next(create, 'refuse')
  site.next(upload, 'refuse')
  // The third task has no deadline.
  await press(page, 'SAVE')
  await page.getByText('Please enter valid task deadline').waitFor()
  for (let i = 0; i < 2; i++) {
    await press(page, 'SAVE')
    await confirmAlert(page, 'Go on without')
    await confirmAlert(page, 'The site refused this.')
  }
  const note = page.getByText('Your goal has been created. Only its photo is missing.')
  await note.waitFor()
  expect(path()).toBe('#/app/goal/add')
  await go('#/app/friends')
  await go('#/app/goal/add')
  await note.waitFor()
  await go('#/app/goal/my-goals', () => press(page, 'Try again'))
  await page.getByText('Teach <b>yoga</b>').waitFor()

  expect(site.asked(create)).toHaveLength(2)
  expect(site.asked(create)[1]).toEqual({
    iCategoryId: 12,
    sTitle: 'Teach <b>yoga</b>',
    oGoal: { mile_1: [], mile_2: [], mile_3: [] },
    aMilestones: {
      mile_1: { sTitle: 'Book a room', sDeadline: '2/29/2024' },
      mile_2: { sTitle: 'Print a poster', sDeadline: '03/05/2024' },
    },
    aTasks: {},
    iPhotoId: 0,
    iWidth: 0,
    iHeight: 0,
    sCoordinates: '',
  })
  expect(site.asked(upload)).toHaveLength(2)
  expect(site.asked(upload)[1]).toMatchObject({ iWidth: '0', iHeight: '0', sCoordinates: '' })
})

it('fills in the form from a plan, and leaves the form unchanged if the plan fails to load', async () => {
  const { page, site } = await openApp({ at: '#/app/goal/add' })
  await press(page, 'Personal Goal')
  await press(page, 'Health & Fitness')
  const title = page.getByLabel('Goal', { exact: true })
  await title.fill('Run')
  await page.getByText('See if one of our action plans').tap()
  await page.getByRole('button', { name: 'View This Plan' }).first().tap()
  const adopt = page.getByRole('button', { name: 'Adopt This Plan' })
  site.next('goal/goalGet', 'refuse')
  await adopt.tap()
  await confirmAlert(page, 'This plan will take the place')
  await confirmAlert(page, 'The site refused this.')
  expect(await title.inputValue()).toBe('Run')

  await adopt.tap()
  await confirmAlert(page, 'This plan will take the place')
  await page.getByText('Add 5th task here...').waitFor()
  expect(await title.inputValue()).toBe('From the sofa to 5 km')
  await press(page, 'SAVE')
  await expect.poll(() => site.asked('goal/goalPersonalCreate')).toHaveLength(1)
  const { aMilestones, iPhotoId } = site.asked('goal/goalPersonalCreate')[0]!
  expect(iPhotoId).toBe(501)
  expect(Object.keys(aMilestones)).toEqual(['mile_1', 'mile_2', 'mile_3', 'mile_4'])
  expect(aMilestones.mile_2.sTitle).toBe('Run & walk for 20 minutes')
})

it('scrolls to a goal adopted for a new team, wraps long questions, and leads back to their series', async () => {
  const { page } = await openApp({ at: '#/app/goal/add' })
  await press(page, 'Team Goal')
  await press(page, 'Business')
  await page.getByLabel('Team Name').fill('Harriers')
  await press(page, 'NEXT')
  const titles = page.getByLabel('Goal', { exact: true })
  await titles.fill('Run')
  await page.getByText('See if one of our action plans').tap()
  await page.getByRole('button', { name: 'View This Plan' }).first().tap()
  await press(page, 'Adopt This Plan')
  await page.locator('ion-modal').waitFor({ state: 'detached' })
  // Ionic restores the focus half a second later, which must not scroll the page.
  await page.waitForTimeout(500)
  const { top } = await titles.last().evaluate(box => box.getBoundingClientRect())
  expect(top).toBeLessThan(300)
  expect(await titles.first().inputValue()).toBe('Run')

  await press(page, 'NEXT')
  await confirmAlert(page, 'Go on without')
  await press(page, 'NEXT')
  await press(page, 'Weekly Questions')
  const link = `https://example.com/${'progress'.repeat(9)}`
  await page.getByPlaceholder('Create your own question here...').first().fill(link)
  await press(page, 'Save')
  const question = page.locator('label', { hasText: link })
  expect(await question.evaluate(({ scrollWidth, clientWidth }) => scrollWidth - clientWidth)).toBe(0)

  await press(page, 'New')
  await press(page, 'SKIP')
  await page.getByText('Invite Others to Join This Team').waitFor()
  await press(page, 'Back')
  await page.getByRole('tab', { name: 'Series 2', selected: true }).waitFor()
})

it('invites members and an e-mail address to a goal', async () => {
  const { page, site, go } = await openApp({ at: '#/app/goal/invite/7' })
  const find = async (text: string) => {
    await page.getByLabel('Add a Name or Email').fill(text)
    await press(page, 'FIND')
  }
  await press(page, 'SEND INVITES')
  await confirmAlert(page, 'Please invite at least one member')
  await find('Noor')
  await press(page, 'Add Noor Haddad')
  await find('Nobody')
  await page.getByText("We don't know that person.").waitFor()
  await find('new@example.com')
  await page.getByText('Noor Haddad, new@example.com').waitFor()

  site.next('goal/memberInvite', 'refuse')
  await press(page, 'SEND INVITES')
  await confirmAlert(page, 'Cannot invite member')
  await go('#/app/goal/7', async () => {
    await press(page, 'SEND INVITES')
    await page.getByText('Your invitations have been sent.').waitFor()
  })
  expect(site.asked('goal/memberInvite')[1]).toEqual({
    sIds: '12,',
    sEmail: 'new@example.com,',
    iGoalId: '7',
    iMethod: 1,
  })
  expect(site.asked('goal/memberSearch')[1]).toEqual({ sSearch: 'Nobody', sCurrent: '12,', iGoalId: '7' })
})
