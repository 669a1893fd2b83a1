import { createApp } from 'vue'
import { expect, it, onTestFinished, vi } from 'vitest'
import { mockDialogs, mockSite } from '../../../../site/testing'
import { plainText } from '@/global/text/markup'
import editVisibility from './edit-visibility'
import { InvitedMembers } from './invited-members'
import InvitedScreen from './invited-members.vue'
import { TeamController } from './team-frame'
import { TeamEvent } from './team-event'
import { createTeamList } from './team-list'

vi.mock('./invite-frame.vue', () => ({ default: (_props: object, { slots }: any) => slots.default() }))

it('lists all events of a goal, each of them only once', async () => {
  const site = mockSite()
  const event = (what: string, goal: string, iTimeStamp: number) => ({
    iId: 9,
    sType: 'goal_completed',
    sMessage: `${what} <a href="#/app/goal/9">${goal}</a>`,
    iTimeStamp,
  })
  const rows = [event('Dug', 'Two', 200), event('Sown', 'Two', 200), event('Dug', 'One', 100)]
  site.next('goal/recentGoalDetailFetch', { reply: rows })
  // Something new has moved the last row to the next page.
  site.next('goal/recentGoalDetailFetch', { reply: [rows[2], event('Dug', 'One', 50)] })
  const events = createTeamList('1', { apiService: 'goal/recentGoalDetailFetch', itemModel: TeamEvent })
  const read = () => events.items.map(item => `${plainText(item.sMessage)} ${item.getTimestamp() / 1000}`)
  await events.loadMore()
  await events.loadMore()
  expect(read()).toEqual(['Dug Two 200', 'Sown Two 200', 'Dug One 100', 'Dug One 50'])
  expect(events.items[0]!.getUrl()).toBe('#/app/goal/9')

  // The goal has another name by now.
  events.setVisibleRows(() => events.items)
  site.next('goal/recentGoalDetailFetch', { reply: [event('Dug', 'Deux', 200), event('Sown', 'Deux', 200), rows[2]] })
  site.next('goal/recentGoalDetailFetch', { reply: [event('Dug', 'One', 50)] })
  await events['autoReload'].reloadIfOld(true)
  expect(read()).toEqual(['Dug Deux 200', 'Sown Deux 200', 'Dug One 100', 'Dug One 50'])
})

it('opens the menu of a team without waiting for the statistics', async () => {
  const site = mockSite()
  mockDialogs()
  site.next('goal/teamGoalHomeDetail', 'lose')
  const vm = new TeamController('1')
  await expect.poll(() => vm.loader.hasLoadFailed).toBe(true)
  site.next('goal/teamGoalHomeDetail', { change: () => new Promise(() => {}) })
  const openSheet = vi.spyOn(vm, 'openSheet').mockResolvedValue()
  void vm.onMenu()
  expect(openSheet).toHaveBeenCalledTimes(1)
})

it('reloads the statistics of a team when its menu opens', async () => {
  const site = mockSite()
  const vm = new TeamController('1')
  await expect.poll(() => vm.team.stats).toBeDefined()
  vi.spyOn(vm, 'openSheet').mockResolvedValue()
  site.next('goal/teamGoalHomeDetail', { change: (reply: any) => ({ ...reply, stats: { iCompletedTaskCount: 99 } }) })
  void vm.onMenu()
  await expect.poll(() => vm.team.stats!.iCompletedTaskCount).toBe(99)
})

it('loads the kind of a team again to open its road map, if the first response got lost', async () => {
  const site = mockSite()
  mockDialogs()
  site.next('goal/teamGoalHomeDetail', 'lose')
  const vm = new TeamController('2')
  await expect.poll(() => vm.loader.hasLoadFailed).toBe(true)
  const switchScreen = vi.spyOn(vm, 'switchScreen').mockReturnValue()
  await vm.goRoadmap()
  expect(switchScreen).toHaveBeenCalledWith('team_goal_roadmap_sport')
})

it('withdraws a permission even if the response to granting it did not contain it', async () => {
  const site = mockSite()
  mockDialogs()
  const vm = new InvitedMembers('1')
  await expect.poll(() => vm.isReady).toBe(true)
  const [member] = vm.members
  const api = 'goal/upgradePermissionOnTeam'
  await vm.updatePermission(member!)
  site.next(api, 'refuse')
  await vm.updatePermission(member!)
  await vm.updatePermission(member!)
  expect(site.asked(api).map(({ allowed }) => allowed)).toEqual([1, 0, 0])
})

it('does not show a permission in one team while it is being given in another', async () => {
  const site = mockSite()
  mockDialogs()
  const open = async (iTeamId: string) => {
    site.next('goal/membersInviteFetch', { reply: [{ iUserId: 6, iAllowPermission: 0 }] })
    const vm = new InvitedMembers(iTeamId)
    await expect.poll(() => vm.isReady).toBe(true)
    return vm
  }
  const first = await open('1')
  site.next('goal/upgradePermissionOnTeam', 'slow')
  const update = first.updatePermission(first.members[0]!)
  const second = await open('2')
  expect([first, second].map(vm => vm.members[0]!.iAllowPermission)).toEqual([true, 0])
  await update
})

it.each([0, '0'])(
  'lists all people without an account, and removes them with the id that the site has sent: %j',
  async iUserId => {
    const site = mockSite()
    const sent = ['new@example.com', 'newer@example.com']
    const reply = sent.map(sEmail => ({ iUserId, sEmail }))
    for (let times = 1; times <= 2; times++) site.next('goal/membersInviteFetch', { reply })
    const vm = new InvitedMembers('1')
    await expect.poll(() => vm.isReady).toBe(true)
    await vm.refresh()
    expect(vm.members.map(member => member.getTitle())).toEqual(sent)
    vm.chooseMember(vm.members[0]!)
    await vm.removeMembers()
    expect(site.asked('goal/removeMembersInvite')).toEqual([{ iTeamId: '1', aUser: [iUserId] }])
  },
)

it('shows nobody twice after people above and below those without an account were removed', async () => {
  const site = mockSite()
  mockDialogs()
  class Observer {
    observe() {}
    unobserve() {}
    disconnect() {}
  }
  vi.stubGlobal('IntersectionObserver', Observer)
  const people = [5, 0, 0, 7].map((iUserId, i) => ({ iUserId, sEmail: `${i}@example.com` }))
  site.next('goal/membersInviteFetch', { reply: people })
  site.next('goal/membersInviteFetch', { reply: people.slice(1, 3) })
  const place = document.createElement('div')
  const app = createApp(InvitedScreen, { iId: '1' })
  app.mount(place)
  onTestFinished(() => app.unmount())
  const getEmails = () => [...place.querySelectorAll<HTMLElement>('.email')]
  await expect.poll(getEmails).toHaveLength(4)
  for (const i of [0, 3]) getEmails()[i]!.click()
  place.querySelector<HTMLElement>('.stack > .button')!.click()
  await expect.poll(() => getEmails().map(email => email.textContent)).toEqual(['1@example.com', '2@example.com'])
})

it('does not remove a person again who was already removed', async () => {
  const site = mockSite()
  mockDialogs()
  const vm = new InvitedMembers('1')
  await expect.poll(() => vm.isReady).toBe(true)
  const [first, second] = vm.members
  vm.chooseMember(first!)
  // The site has removed the person, but the reply gets lost.
  site.next('goal/removeMembersInvite', { change: () => undefined })
  await vm.removeMembers()
  await expect.poll(() => vm.members).toHaveLength(3)
  vm.chooseMember(second!)
  await vm.removeMembers()
  expect(site.asked('goal/removeMembersInvite').map(({ aUser }) => aUser)).toEqual([[6], [7]])
})

it.each([
  ['private', '0'],
  ['team', '1'],
  ['friends', undefined],
])('keeps the visibility "%s" of a goal unless the member changes it', async (sPrivacy, iPrivacy) => {
  const site = mockSite()
  site.next('goal/formEditVisibility', { reply: { sPrivacy } }, 2)
  const form = editVisibility.make({ iGoalId: '9' })
  await form.save()
  await expect.poll(() => form.isReady).toBe(true)
  expect(form.canSave).toBe(iPrivacy !== undefined)
  await form.save()
  expect(site.asked('goal/editTeamVisibility')).toEqual(iPrivacy ? [{ iGoalId: '9', iPrivacy }] : [])
})
