import type { Page } from 'playwright-core'
import { expect, it } from 'vitest'
import { groupsOf } from '../site/content/groups.ts'
import { openApp } from './app.ts'

const createTap = (page: Page) => (name: string) => page.getByRole('button', { name, exact: true }).tap()

it('joins a group from the list, and searches for groups', async () => {
  const { page, site, path, go } = await openApp({ at: '#/app/groups' })
  const tap = createTap(page)
  const arrow = page
    .getByRole('listitem')
    .filter({ hasText: 'Riverside Runners' })
    .getByRole('button', { name: 'Actions' })
  await arrow.tap()
  site.next('group/join', 'refuse')
  await tap('Join')
  await tap('OK')
  await page.getByText('The site refused this.').waitFor()
  await tap('OK')
  await arrow.tap()
  await tap('Join')
  await tap('OK')
  await expect.poll(() => site.asked('group/join')).toEqual([{ iGroupId: 41 }, { iGroupId: 41 }])
  await page.getByText('You are a member of this group now.').waitFor()
  await arrow.tap()
  await page.getByRole('button', { name: 'Leave Group' }).waitFor()
  await tap('Cancel')
  await tap('More')
  await page.getByText('a cup of tea').waitFor()
  expect(path()).toBe('#/app/groups')

  await page.getByRole('button', { name: 'Search' }).tap()
  await page.getByLabel('Category').selectOption('Books & writing')
  await page.getByLabel('List By').selectOption('Popular')
  await page.getByRole('button', { name: 'Search' }).last().tap()
  const query = { sView: 'all', iPage: '1', sSearch: '', iCategoryId: '', iLimit: '20', sOrderBy: 'creation_date' }
  await expect
    .poll(() => site.asked('group/fetch').filter(({ iPage }) => iPage === '1'))
    // The list was loaded again after the refusal, and once more after joining.
    .toEqual([query, query, query, { ...query, iCategoryId: '2', sOrderBy: 'member_count' }])

  await go('#/app/group/41')
  await page.getByRole('link', { name: '7 Members' }).waitFor()
  await tap('Actions')
  await tap('Leave Group')
  await tap('OK')
  await page.getByRole('link', { name: '6 Members' }).waitFor()
})

it('creates, edits and deletes a group', async () => {
  const { page, go, path } = await openApp({ at: '#/app/groups' })
  const tap = createTap(page)
  await go('#/app/groups/add', () => page.getByRole('link', { name: 'Add' }).tap())
  await page.getByLabel('Group Name').fill('Soup & bread')
  await go(/^#\/app\/group\/\d+$/, async () => {
    await tap('Save')
    await page.getByText('Your group was created.').waitFor()
  })
  const address = path()
  await go(/photos/, () => page.getByRole('tab', { name: 'Photos' }).tap())
  await go(address, () => page.getByRole('tab', { name: 'Information' }).tap())
  await tap('Actions')
  await go(/edit/, () => tap('Edit'))
  await page.getByLabel('Group Name').fill('Bread & soup')
  await go(address, () => tap('Save'))
  await page.getByRole('heading', { name: 'Bread & soup' }).waitFor()
  // The title bar doesn't show the old name.
  expect(await page.getByText('Soup & bread').count()).toBe(0)
  await tap('Actions')
  await tap('Delete')
  await go('#/app/groups/my', () => tap('OK'))
  await page.getByText('Night owls & late risers').waitFor()
  expect(await page.getByText('Bread & soup').count()).toBe(0)
  await go('#/app/groups', () => page.getByRole('button', { name: 'Back' }).tap())
})

it('lets the owner accept a new member, and promote and remove members', async () => {
  const { page, site, go } = await openApp({ at: '#/app/group/42' })
  const tap = createTap(page)
  const row = (name: string) => page.getByRole('listitem').filter({ hasText: name })
  const choose = async (name: string, entry: string) => {
    await row(name).getByRole('button', { name: 'Actions' }).tap()
    await tap(entry)
    await tap('OK')
    await page.locator('ion-alert').waitFor({ state: 'detached' })
  }
  // Ana has asked to join while the owner was reading.
  const ANA = 2
  groupsOf(site)
    .find(({ id }) => id === 42)!
    .asking.add(ANA)
  await page.evaluate(() => {
    const { now } = Date
    Date.now = () => now() + 120_000
  })
  await go('#/app/group_members/42/guest', () => page.getByRole('tab', { name: 'Invite/Waiting Members' }).tap())
  await page.getByRole('heading', { name: 'Invite/Waiting Members 4' }).waitFor()
  await choose('Yuki Tanaka', 'Accept Request')
  await page.getByRole('heading', { name: 'Invite/Waiting Members 3' }).waitFor()
  expect(await row('Yuki Tanaka').count()).toBe(0)
  expect(site.asked('group/approve')).toEqual([{ iUserId: 8, iGroupId: 42 }])

  await go('#/app/group_members/42/member', () => page.getByRole('tab', { name: 'Members', exact: true }).tap())
  await page.getByRole('heading', { name: 'Members 11' }).waitFor()
  await choose('Marco Bellini', 'Make officer')
  await row('Marco Bellini').getByText('Officer').waitFor()
  await choose('Marco Bellini', 'Remove')
  await page.getByRole('heading', { name: 'Members 10' }).waitFor()
  expect(site.asked('group/remove')).toEqual([{ iUserId: 3, iGroupId: 42 }])
})

it('invites friends to a group, and writes to its members', async () => {
  const { page, site, go } = await openApp({ at: '#/app/group/42' })
  const tap = createTap(page)
  await tap('Invite')
  await page.getByRole('checkbox', { name: 'Ana Prado' }).check()
  await page.locator('ion-modal').getByRole('button', { name: 'Invite' }).tap()
  await page.getByText('Invited successfully.').waitFor()
  expect(site.asked('group/invite')).toEqual([{ iGroupId: 42, aUserIds: [2] }])
  await tap('Actions')
  await go(/^#\/app\/messages\/add\/group\/42\//, () => tap('Message Members'))
  await page.getByText('Night owls & late risers').waitFor()
  await page.getByRole('textbox', { name: 'Subject' }).fill('Tonight')
  await page.getByRole('textbox', { name: 'Message' }).fill('Who is awake?')
  await go('#/app/messages/sent', () => tap('Send'))
  await go(/^#\/app\/message\/\d+$/, () => page.getByRole('link', { name: /Marco Bellini.*Who is awake\?/ }).tap())
  await go('#/app/messages/sent', () => page.goBack())
  await go('#/app/group/42', () => page.goBack())
})

it('shows the posts, events and songs of a group, adds a post, and links to a topic from the feed', async () => {
  const { page, site, go } = await openApp({ at: '#/app/newsfeed' })
  const posts = page.getByRole('article')
  const back = () => page.getByRole('button', { name: 'Back' }).tap()
  await posts.first().waitFor()
  await go('#/app/group_activity/42')
  const open = (tab: string, address: string) => go(address, () => page.getByRole('tab', { name: tab }).tap())
  await go('#/app/feed/add/default/group/42', () => page.getByRole('link', { name: 'Write' }).tap())
  await page.getByRole('textbox').first().fill('Who is awake?')
  await go('#/app/group_activity/42', () => page.getByRole('button', { name: 'Post' }).tap())
  await posts.first().getByText('Who is awake?').waitFor()
  // The group may have only a few members, so the form must not say that everyone can see the post.
  await posts.first().getByRole('button', { name: 'Actions' }).tap()
  await go(/feed\/edit\/\d+\/group\/42$/, () => page.getByRole('button', { name: 'Edit Feed' }).tap())
  await page.getByRole('button', { name: 'Who can view this feed?', exact: true }).waitFor()
  await go('#/app/group_activity/42', () => page.getByRole('button', { name: 'Cancel' }).tap())
  expect(site.asked('feed/fetch')[1]).toEqual({ sItemType: 'group', iItemId: '42', sAction: 'more' })
  await go('#/app/newsfeed', back)
  await posts.first().getByText('Who is awake?').waitFor()
  await go('#/app/group_activity/42')

  await open('Events', '#/app/group_events/42')
  await page.getByText('Plan the year & eat soup').waitFor()
  expect(site.asked('event/get')[0]).toEqual({
    sParentType: 'group',
    iParentId: '42',
    sView: '',
    iLimit: '10',
    iPage: '1',
  })

  await open('Tunehall Songs', '#/app/group_vtmusic/42/song')
  await page.getByText('Rain on a tin roof').waitFor()
  const query = { iPage: '1', iParentId: '42', sParentType: 'group', sView: '', iLimit: '10' }
  expect(site.asked('vtmusic/fetch_song')[0]).toEqual(query)
  await open('Events', '#/app/group_events/42')
  await go('#/app/events/add/group/42', () => page.getByRole('link', { name: 'Add' }).tap())
  await go('#/app/group_activity/42')
  await go('#/app/group_topic/42002', () => page.getByRole('link', { name: 'topic' }).tap())

  await go('#/app/group_events/42')
  const count = page.getByRole('heading', { name: /^Events \d/ })
  expect(await count.textContent()).toMatch(/1\s*$/)
  for (const name of ['Actions', 'Delete Event', 'OK']) await page.getByRole('button', { name }).tap()
  await count.getByText('0').waitFor()
})
